// What is painted behind the fields of checks, cards and the like: a picture of what the window stands for,
// in a frame of the account's colour.

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/drawing.h"
#include "host/documents/postingmodel/transaction.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"

namespace {

// The two form objects that get a background here. OnEnhanceBkgnd returns at once for other IDs.
constexpr int16_t kPaper = 302, kBesidePanel = 1746;
constexpr int32_t kPictureBesidePanel = 5725, kPictureOfOthers = 5726;

struct PaperPicture {
    TViewType view;
    int32_t picture;
};
constexpr PaperPicture kPaperPictures[] = {
    {TVIEW_CHECK, 5727},     {TVIEW_BILLCHECK, 5727}, {TVIEW_SALESTAXPMT, 5727}, {TVIEW_PAYCHECK, 5727},
    {TVIEW_LIABCHECK, 5727}, {TVIEW_CCARD, 5728},     {TVIEW_AP_CCREFUND, 5729}, {TVIEW_BILLCCARD, 5730},
};

// TVIEW_CCARD gives 5728. TVIEW_BILL is not in the table and gives kPictureOfOthers, 5726.
int32_t PictureOfPaper(TViewType view) {
    auto found = std::ranges::find(kPaperPictures, view, &PaperPicture::view);
    return found == std::end(kPaperPictures) ? kPictureOfOthers : found->picture;
}

// Read once and shared by all windows. Null while its file can't be read.
HBITMAP GetPicture(int32_t id) {
    static std::map<int32_t, std::unique_ptr<HostBitmap>> pictures;
    // The lookup adds an empty entry for a new ID, and the reference fills that same entry. A
    // failed load leaves it null, so the next painting tries again.
    std::unique_ptr<HostBitmap>& picture = pictures[id];
    if (!picture) picture.reset(LoadImageA(GetTabrixInstance(), id));
    // The map keeps ownership, so callers must not delete the picture.
    return picture.get();
}

// Draws three outlines, one inside the other. The rectangle is a copy, so shrinking it doesn't
// touch the caller's.
void FrameInColour(GDrawDeviceType* device, RECT rect, const GlueColorTag& colour) {
    constexpr int32_t kThickness = 3;
    const int16_t pen = CreateTevraColor(colour, 0), penBefore = device->SetFG(pen);
    for (int32_t i = 0; i < kThickness; ++i, rect = Shrunk(rect, 1)) {
        device->MoveTo(rect.left, rect.top);
        device->LineTo(rect.right, rect.top);
        device->LineTo(rect.right, rect.bottom);
        device->LineTo(rect.left, rect.bottom);
        device->LineTo(rect.left, rect.top);
    }
    // The earlier pen goes back into the device before the new one is released, so that the device
    // is never left with a released pen.
    device->SetFG(penBefore);
    ReleaseTevraPen(pen);
}

}  // namespace

void CTransactionForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device) {
    constexpr int32_t kInset = 3, kBeyondRight = 11, kBeyondBottom = 10;
    FormObjTag* object = objId == kPaper || objId == kBesidePanel ? GetFormObjHandle(objId) : nullptr;
    if (!object) return;
    const RECT& place = object->rect;
    HBITMAP picture = GetPicture(objId == kPaper ? PictureOfPaper(GetView()) : kPictureBesidePanel);
    if (!picture) return;
    if (objId == kBesidePanel) {
        // Reaches past the object: one that ends at 200, 100 is covered up to 211, 110.
        device->DrawBitmap({place.left, place.top, place.right + kBeyondRight, place.bottom + kBeyondBottom},
                           picture, 0, 0);
        return;
    }
    device->DrawBitmap(Shrunk(place, kInset), picture, 0, 0);
    const CAccnt& account = GetTransaction()->GetAccount();
    // The frame starts at an inset of 6, so a strip of the picture, which starts at 3, stays
    // visible around it. Without a valid account there is no frame.
    if (account.IsValid()) FrameInColour(device, Shrunk(place, 2 * kInset), account.GetColor());
}
