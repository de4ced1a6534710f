/*
 * Keeps the handlers of an edit record and passes the steps of a save on to them. The list is made
 * with the first handler and deleted when Epilogue finds it empty, so a null postEditHandlers
 * means that there are none. The functions ending in All give a member pointer to AskAll or
 * TellAll, which call each handler's own override.
 */
#include "src/edit/postedithandler.h"

#include <utility>

#include "host/ground/baseruntime/ops.h"

PostEditHandler::PostEditHandler(TEditTag* edit, PostEditType kind) : m_kind(kind) {
    if (edit) TEditAddPostEditHandler(edit, this);
}

// The list deletes its handlers, so each must be made with new and belong to one record only.
void TEditAddPostEditHandler(TEditTag* hTEdit, PostEditHandler* handler) {
    bool isOpen = (hTEdit->bits.word3 & TEditBits::kNoNewPostEditHandlers) == 0;
    if (!KX_VERIFY_AS(isOpen, "hTEdit->bits.disallowNewPostEditHandlers == 0")) return;
    if (!hTEdit->postEditHandlers) hTEdit->postEditHandlers = new PostEditHandlerList;
    hTEdit->postEditHandlers->handlers.emplace_back(handler);
}

void PostEditHandlerList::DropThoseForOneSave() {
    std::erase_if(handlers, [](const auto& handler) { return handler->m_kind == kPostEditOnce; });
}

namespace {

using Asked = bool (PostEditHandler::*)(TEditTag*);
using Told = void (PostEditHandler::*)(TEditTag*);

// A record without handlers agrees. After a refusal the earlier handlers keep their locks until a
// release call, which also reaches those that never got one.
bool AskAll(TEditTag* hTEdit, Asked ask) {
    if (!KX_VERIFY(hTEdit)) return false;
    if (!hTEdit->postEditHandlers) return true;
    for (const auto& handler : hTEdit->postEditHandlers->handlers) {
        if (!(handler.get()->*ask)(hTEdit)) return false;
    }
    return true;
}

void TellAll(TEditTag* hTEdit, Told tell) {
    if (!KX_VERIFY(hTEdit) || !hTEdit->postEditHandlers) return;
    for (const auto& handler : hTEdit->postEditHandlers->handlers) (handler.get()->*tell)(hTEdit);
}

}  // namespace

bool PostEditHandler::AcquireWriteLockAll(TEditTag* edit) {
    return AskAll(edit, &PostEditHandler::AcquireWriteLock);
}
bool PostEditHandler::AcquireInternalLockAll(TEditTag* edit) {
    return AskAll(edit, &PostEditHandler::AcquireInternalLock);
}
void PostEditHandler::ReleaseWriteLockAll(TEditTag* edit) {
    TellAll(edit, &PostEditHandler::ReleaseWriteLock);
}
void PostEditHandler::ReleaseInternalLockAll(TEditTag* edit) {
    TellAll(edit, &PostEditHandler::ReleaseInternalLock);
}
void PostEditHandler::RecordAll(TEditTag* edit) {
    TellAll(edit, &PostEditHandler::Record);
}

void PostEditHandler::CopyAll(TEditTag* hSrcTEdit, TEditTag* hDestTEdit) {
    if (!KX_VERIFY(hSrcTEdit) || !KX_VERIFY(hDestTEdit) || !hSrcTEdit->postEditHandlers) return;
    uint32_t isClosed = hDestTEdit->bits.word3 & TEditBits::kNoNewPostEditHandlers;
    // CopyTo adds to the target, which must be open for that; afterwards it is closed again only
    // if it was closed before.
    hDestTEdit->bits.word3 &= ~TEditBits::kNoNewPostEditHandlers;
    for (const auto& handler : hSrcTEdit->postEditHandlers->handlers) handler->CopyTo(hDestTEdit);
    hDestTEdit->bits.word3 |= isClosed;
}

void PostEditHandler::Epilogue(TEditTag* hTEdit) {
    if (!KX_VERIFY(hTEdit) || !hTEdit->postEditHandlers) return;
    hTEdit->postEditHandlers->DropThoseForOneSave();
    if (hTEdit->postEditHandlers->handlers.empty()) TEditFreePostEditHandlers(hTEdit);
}

void TEditFreePostEditHandlers(TEditTag* edit) {
    if (!edit->postEditHandlers) return;
    // Must come before the delete, since the handlers give back their locks themselves.
    PostEditHandler::ReleaseWriteLockAll(edit);
    delete std::exchange(edit->postEditHandlers, nullptr);
}
