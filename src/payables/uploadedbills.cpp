#include "src/payables/billstack.h"

// TODO: uploaded bills
bool CBillStack::FillUploadBillsData(CBill*, const Util::TString&) {
    return false;
}
bool CBillStack::FillLandedcostData(CBill*, const Util::TString&) {
    return false;
}
bool CBillStack::InitPreviewThumbnail() {
    return false;
}
void CBillStack::HideThumbnail() {}
void CBillStack::ForgetUpload() {}
