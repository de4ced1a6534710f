#pragma once
// Memorised transactions: a name, a schedule and what a new transaction made from it begins with.

#include "host/books/commonkit/datetype.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/ground/base/ids.h"

struct TEditTag;

class CMTrans : public CAbstractEdListElement {
  public:
    CMTrans() : CMTrans(0) {}
    explicit CMTrans(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    // A new one is due first when the schedule comes round from that day; else from today.
    void BeginScheduleOn(DateType32 date) { m_begin = date; }
    HRESULT ReplaceTrans(TEditTag* edit);  // takes over the transaction, keeps name and schedule
    DateType32 GetNextDate() const;        // zero: not scheduled
    bool UseTrans();                       // opens a new transaction that begins with the content
    void MoveOn();  // to the next date of the schedule, when the new transaction is stored

    HRESULT SetDataBeforeValidate() override;

  protected:
    bool StoreData(void* edit) override;

  private:
    DateType32 m_begin, m_proposed;
};
