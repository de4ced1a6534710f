/*
 * Delivers broadcasts and approval requests to lists of raw pointers that may change while a call
 * is under way. The base constructors give each object a serial number and the base destructors
 * take it out again; a broadcast first copies the list with those numbers, then checks each object
 * just before calling it. Nothing is locked, so objects and broadcasts must stay on one thread.
 */
#include "host/ground/base/notify.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace {

// Who lives, with a number that tells a later object at the same address apart. Never destroyed: subscribers
// with static storage may end later than anything here.
template <class T>
std::unordered_map<const T*, uint64_t>& Living() {
    static auto* living = new std::unordered_map<const T*, uint64_t>;
    return *living;
}

template <class T>
void Enrol(const T* object) {
    static uint64_t last = 0;
    Living<T>()[object] = ++last;
}

template <class T>
bool StillLives(const T* object, uint64_t serial) {
    // The address alone is not enough: if object 5 is deleted during a broadcast and object 9 is
    // made at its address, the entry for 5 must not reach 9.
    auto found = Living<T>().find(object);
    return found != Living<T>().end() && found->second == serial;
}

template <class T>
std::vector<std::pair<T*, uint64_t>> Snapshot(const std::vector<T*>& list) {
    std::vector<std::pair<T*, uint64_t>> now;
    now.reserve(list.size());
    // at() throws for an unknown object. The order of construction prevents that: the base enrols
    // before the derived class joins a list, and the derived class leaves before the base erases.
    for (T* object : list) now.emplace_back(object, Living<T>().at(object));
    return now;
}

template <class T>
void RemoveFrom(std::vector<T*>& list, T* object) {
    list.erase(std::remove(list.begin(), list.end(), object), list.end());
}

}  // namespace

void NotifyLinkedList::Add(CNotificationBase* subscriber) {
    m_subscribers.push_back(subscriber);
}
void NotifyLinkedList::Remove(CNotificationBase* subscriber) {
    RemoveFrom(m_subscribers, subscriber);
}

CNotificationBase::CNotificationBase() {
    Enrol(this);
}
CNotificationBase::~CNotificationBase() {
    Living<CNotificationBase>().erase(this);
}

void CNotificationBase::NotifyHelper(NotifyLinkedList* list, const void* data) {
    // The list is not read after this copy; whoever joins during the broadcast hears only later
    // ones.
    for (auto [subscriber, serial] : Snapshot(list->m_subscribers)) {
        if (StillLives(subscriber, serial)) subscriber->NotifyPasser(subscriber, data);
    }
}

void ApproveLinkedList::Add(ApprovalBase* approver) {
    m_approvers.push_back(approver);
}
void ApproveLinkedList::Remove(ApprovalBase* approver) {
    RemoveFrom(m_approvers, approver);
}

ApprovalBase::ApprovalBase() {
    Enrol(this);
}
ApprovalBase::~ApprovalBase() {
    Living<ApprovalBase>().erase(this);
}

Util::Status ApprovalBase::ApproveHelper(ApproveLinkedList* list, const void* request) {
    if (!list) return Util::Status::GetSucceeded();
    for (auto [approver, serial] : Snapshot(list->m_approvers)) {
        // An approver that has gone counts neither as consent nor as refusal.
        if (!StillLives(approver, serial)) continue;
        Util::Status status = approver->ApprovePasser(approver, request);
        if (status.Failed()) return status;
    }
    return Util::Status::GetSucceeded();
}
