/*
 * Locks the elements one by one in the given order; at the first refusal it releases them, creates
 * a message for the user and returns false. After true the locks are still held and the caller has
 * to release them. An empty list succeeds.
 */
#include "src/framework/lockingelements.h"

#include "host/books/commonkit/locks.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/waitcursor.h"

bool LockForSave(const std::vector<CAbstractEdListElement*>& elements) {
    const WaitCursor waiting;
    for (CAbstractEdListElement* element : elements) {
        LockReturnInfoType info;
        if (element->AcquireInternalLock(&info)) continue;
        for (CAbstractEdListElement* each : elements) each->ReleaseInternalLock();
        if (info.state == kLockInUse) {
            new DelayedEdListInUseMsg(WhoHasTheLock(info), element->GetEdListType(), 0);
        } else {
            new DelayedEdListErrorMsg(element->GetEdListType());
        }
        return false;
    }
    return true;
}
