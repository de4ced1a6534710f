/*
 * Asks after a template has changed whether a window should take the usual template of its view.
 * The note of the change is dropped before the question, so a refusal, or a style that is the
 * usual one already, settles it until the next change.
 */
#include "host/documents/templatedesigns/applydesign.h"

#include "host/books/catalogmodel/customstyle.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

bool ApplyDesignToTemplatesCommand::OfferNewDesign(TViewType view, CCustomStyle& style) {
    constexpr int32_t kTitle = 2081, kText = 2082;
    if (!MaybeShowDesignChangedMessage(view)) return false;
    ClearShowDesignChangedMessage(view);
    CCustomStyle usual;
    ELStyleGetDefaultForView(&usual, view, 0);
    if (usual == style) return false;
    Util::TString text;
    text.FormatParams(HostText(kTextsWarnings, kText), HostText(kTextsViewNames, view), usual.GetName());
    if (!MessageContextContainer(__FILE__, __LINE__, __func__)
             .YesNoMsgO(GetKXWinInstance(), kTextsWarnings, kTitle, text))
        return false;
    style = usual;
    return true;
}
