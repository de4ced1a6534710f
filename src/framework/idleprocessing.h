#pragma once
// Work in small units for the moments when the user neither types nor clicks, for example the panels beside
// a transaction. A worker derives from TabrixOnIdleProcessing and takes part for as long as it lives; the
// one made first has its turn first.

class TabrixOnIdleProcessing {
  public:
    TabrixOnIdleProcessing();
    TabrixOnIdleProcessing(const TabrixOnIdleProcessing&) = delete;
    TabrixOnIdleProcessing& operator=(const TabrixOnIdleProcessing&) = delete;

    virtual void DoIdleWork() = 0;  // one unit
    virtual bool HasIdleWork() = 0;
    void ScheduleIdleTimer();  // after the worker got something to do

  protected:
    ~TabrixOnIdleProcessing();
};

TabrixOnIdleProcessing* GetFirstIdleWorkerWithWork();  // null: nobody has any
void StartIdleWork();                                  // when somebody has work and none is being done
