#pragma once
// Typed, synchronous broadcasts. Whoever wants to hear of a T derives from CNotify<T> and is enrolled for as
// long as it lives; CNotify<T>::NotifyAll(&data) calls every subscriber before it returns. Approve<T> works
// the same way, but each approver answers, and the first refusal stops the action.
//
//   struct Watcher : CNotify<CNotifyDataTransChanged> {
//       void Notify(const CNotifyDataTransChanged* data) override { … }
//   };

#include <vector>

#include "host/ground/base/status.h"

class CNotificationBase;

class NotifyLinkedList {
  public:
    void Add(CNotificationBase* subscriber);
    void Remove(CNotificationBase* subscriber);
    bool IsEmpty() const { return m_subscribers.empty(); }

  private:
    friend class CNotificationBase;
    std::vector<CNotificationBase*> m_subscribers;
};

class CNotificationBase {
  public:
    CNotificationBase();
    CNotificationBase(const CNotificationBase&) = delete;
    CNotificationBase& operator=(const CNotificationBase&) = delete;
    virtual ~CNotificationBase();
    virtual void NotifyPasser(CNotificationBase* subscriber, const void* data) = 0;

    // Calls every subscriber of this moment that still lives when its turn comes. Subscribers may come and go
    // meanwhile, and the list itself may be freed.
    static void NotifyHelper(NotifyLinkedList* list, const void* data);
};

template <class T>
class CNotify : public CNotificationBase {
  public:
    CNotify() {
        if (!s_list) s_list = new NotifyLinkedList;
        s_list->Add(this);
    }
    ~CNotify() override {
        s_list->Remove(this);
        if (s_list->IsEmpty()) {
            delete s_list;
            s_list = nullptr;
        }
    }
    void NotifyPasser(CNotificationBase* subscriber, const void* data) override {
        static_cast<CNotify*>(subscriber)->Notify(static_cast<const T*>(data));
    }
    virtual void Notify(const T* data) = 0;

    static void NotifyAll(const T* data) {
        if (s_list) CNotificationBase::NotifyHelper(s_list, data);
    }

  private:
    static inline NotifyLinkedList* s_list = nullptr;
};

class ApprovalBase;

class ApproveLinkedList {
  public:
    void Add(ApprovalBase* approver);
    void Remove(ApprovalBase* approver);
    ApprovalBase* First() const { return m_approvers.empty() ? nullptr : m_approvers.front(); }

  private:
    friend class ApprovalBase;
    std::vector<ApprovalBase*> m_approvers;
};

class ApprovalBase {
  public:
    ApprovalBase();
    ApprovalBase(const ApprovalBase&) = delete;
    ApprovalBase& operator=(const ApprovalBase&) = delete;
    virtual ~ApprovalBase();
    virtual Util::Status ApprovePasser(ApprovalBase* approver, const void* request) = 0;

    // Stops at the first failed status and answers it; success when nobody is asked.
    static Util::Status ApproveHelper(ApproveLinkedList* list, const void* request);
};

template <class T>
class Approve : public ApprovalBase {
  public:
    Approve() {
        if (!s_list) s_list = new ApproveLinkedList;
        s_list->Add(this);
    }
    ~Approve() override {
        s_list->Remove(this);
        if (!s_list->First()) {
            delete s_list;
            s_list = nullptr;
        }
    }
    Util::Status ApprovePasser(ApprovalBase* approver, const void* request) override {
        return static_cast<Approve*>(approver)->ApproveRequest(static_cast<const T*>(request));
    }
    virtual Util::Status ApproveRequest(const T* request) = 0;

    static Util::Status ApproveAll(const T* request) { return ApprovalBase::ApproveHelper(s_list, request); }

  private:
    static inline ApproveLinkedList* s_list = nullptr;
};
