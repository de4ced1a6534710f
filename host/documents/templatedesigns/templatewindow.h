#pragma once
// What a template asks of the form whose window it builds. The forms printed through templates (CStyleUI)
// answer it.

#include "host/screen/screenengine/fieldentry.h"

class TemplateWindow {
  public:
    struct Procedures {
        FormProc window;
        TableProc lines, footer;
        LinkProc links = nullptr;  // of the texts with links
    };

    virtual ~TemplateWindow() = default;
    virtual void* GetRefCon() = 0;                // the window's reference value
    virtual int32_t GetRectResID(bool flag) = 0;  // its layout
    virtual Procedures GetProcedures() const = 0;
    // A field, sub-form or container whose value is the form's own, not the transaction's.
    virtual FieldEntry GetOwnField(int16_t objId) = 0;
};
