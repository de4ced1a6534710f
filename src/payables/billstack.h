#pragma once
// Enter Bills: the window of bills, vendor credits and item receipts. With enhanced receiving, receipts have
// a second window of the same class. A bill may come with its document (uploadedbills.cpp), which is shown
// beside it until the window moves on.

#include "host/ground/base/editrecord.h"
#include "src/payables/purchasestack.h"

class CBill;

// The JSON text in that file, whose document may be named from there. Empty: it holds none.
Util::TString ReadUploadedBill(const Util::TString& file);

class CBillStack : public CPurchaseStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t recNum, TViewType view,
                       uint8_t itemsTab);  // takes the record
    static HRESULT InitializeModule();
    CBillStack(TEditTag* edit, uint32_t recNum, TViewType view);
    ~CBillStack() override;

    void OnRestart(int16_t button) override;
    void OnRestarted() override;

    int32_t OnPrint() override;
    virtual int32_t OnPrintWithoutLandedCost();
    int32_t PrintBillSlip();

    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    void Getpreferenceforforms(char* text) override;

    // --- What is prepared elsewhere (uploadedbills.cpp). False: the text can't be taken over. ---
    bool FillUploadBillsData(CBill* bill, const Util::TString& json);
    bool FillLandedcostData(CBill* bill, const Util::TString& description);
    bool InitPreviewThumbnail();
    bool LaunchBillDocPreview();  // false: there is no document, or it is shown already
    Util::TString GetUploadBillsPrefillJsonData() const { return m_upload.json; }
    void ReportUploadedBill();  // to the page that it came from, once

  protected:
    TViewBitset GetSteppedViews() const override;
    bool TitleNamesAccount() const override;

  private:
    bool ShowsOnlyReceipts() const;
    void HideThumbnail();
    void ForgetUpload();

    struct Upload {
        Util::TString json, document;
        HWND preview = nullptr;
        bool isReported = false;
    };
    Upload m_upload;
    bool m_printsWithoutLandedCost = false;
};
