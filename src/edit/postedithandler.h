#pragma once
// An action that must happen together with the saving of a transaction. It rides on the edit record: locked
// when the transaction is locked, recorded in the same save, copied when the record is copied. The record
// owns it from its construction on.

#include <memory>
#include <vector>

#include "host/ground/base/editrecord.h"

enum PostEditType : int32_t {
    kPostEditOnce = 0,  // goes after one save; every other kind stays with the record
};

class PostEditHandler {
  public:
    PostEditHandler(TEditTag* edit, PostEditType kind);                      // null: belongs to no record yet
    PostEditHandler(const PostEditHandler& other) : m_kind(other.m_kind) {}  // belongs to no record yet
    virtual ~PostEditHandler() = default;

    virtual void CopyTo(TEditTag* to) = 0;  // makes a copy that belongs to `to`
    virtual void Record(TEditTag* edit) = 0;
    virtual bool AcquireWriteLock(TEditTag* edit) = 0;
    virtual bool AcquireInternalLock(TEditTag* edit) = 0;
    virtual void ReleaseWriteLock(TEditTag* edit) = 0;
    virtual void ReleaseInternalLock(TEditTag* edit) = 0;

    // All handlers of a record, in the order of adding. The first refusal ends the asking.
    static bool AcquireWriteLockAll(TEditTag* edit);
    static bool AcquireInternalLockAll(TEditTag* edit);
    static void ReleaseWriteLockAll(TEditTag* edit);
    static void ReleaseInternalLockAll(TEditTag* edit);
    static void RecordAll(TEditTag* edit);
    static void CopyAll(TEditTag* from, TEditTag* to);
    static void Epilogue(TEditTag* edit);  // the locks were given back: what served one save goes

  private:
    friend struct PostEditHandlerList;
    PostEditType m_kind;
};

struct PostEditHandlerList {
    std::vector<std::unique_ptr<PostEditHandler>> handlers;

    void DropThoseForOneSave();
};

void TEditAddPostEditHandler(TEditTag* edit, PostEditHandler* handler);
void TEditFreePostEditHandlers(TEditTag* edit);
