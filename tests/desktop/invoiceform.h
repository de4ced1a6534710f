#pragma once
// A window as large as the largest real ones, in front of which the tests sit: fields of every look, a line
// table, a strip of commands, a panel at the side. Its values are plain variables.

#include <array>
#include <memory>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/formwindow.h"

struct InvoiceLine {
    Util::TString item, description, unit, tax;
    BalType quantity = refBalEmptyQty(), rate = refBalEmptyQty(), amount = refBalEmptyDollar();
};

class InvoiceForm {
  public:
    InvoiceForm();
    void Open();
    void Close();  // without a question
    void Focus(int16_t object);

    Util::TString customer = "Kern Lighting:Showroom", className = "Retail", layoutName = "Product invoice",
                  number = "1043", purchaseOrder = "PO-7731", terms = "Net 30", rep = "AB",
                  message = "Thank you for your business.", memo;
    Util::TString billTo = "Kern Lighting\n12 Harbour Road\nBay City, CA 94000",
                  shipTo = "Kern Lighting Showroom\n3 Quay Street\nBay City, CA 94001";
    DateType32 date, dueDate;
    BalType subtotal, tax, payments, balance, openBalance, overdue, creditLimit;
    bool printLater = false, emailLater = false;
    std::vector<InvoiceLine> lines;
    int saves = 0;
    std::vector<Util::TString> codes;  // that were scanned
    FormWinTag* window = nullptr;

  private:
    static int64_t Proc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t d1,
                        int64_t d2);
    static int64_t SideProc(FormMgrTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t d2);
    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    static int64_t Describe(TevraTableTag* table);

    ComboBox m_customers{1}, m_choices{0};
    InvoiceLine m_blank;
    bool m_isDirty = false;
};
