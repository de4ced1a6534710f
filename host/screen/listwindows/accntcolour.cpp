/*
 * Asks the user for one of five window colours and saves the choice with the account. The message
 * box gets its buttons from the colour table, in the same order and with Cancel behind them, so
 * the number of the chosen button is also the row of its colour.
 */
#include "host/screen/listwindows/accntcolour.h"

#include "host/books/commonkit/colours.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/messages.h"

namespace {

struct AccntColour {
    const char* name;
    // A COLORREF has blue in its highest byte and red in its lowest: 0xF7E6D5 is red D5, green E6,
    // blue F7.
    COLORREF colour;
};
constexpr AccntColour kColours[] = {
    {"&Gray", 0xF4F2F0}, {"&Blue", 0xF7E6D5}, {"G&reen", 0xDCF0DC}, {"&Yellow", 0xCDF5FB}, {"Re&d", 0xDCDCF8},
};

}  // namespace

void AccntChangeColor(HWND owner, CAccnt account, FormWinTag*) {
    if (!account.IsValid()) return;
    std::vector<MsgText> buttons;
    for (const AccntColour& each : kColours) buttons.push_back(each.name);
    buttons.push_back("Cancel");
    Util::TString text = "Which color should the windows of %1 have?";
    text.FormatParams(text, account.GetName());
    const size_t chosen = size_t(MessageContextContainer(__FILE__, __LINE__, __func__)
                                     .KXMSG_MessageO(GetKXWinInstance(), owner, kIconQuestion, kButtonsGiven,
                                                     0, "Account Color", text, buttons));
    // Cancel is number 5, just past the last colour, and changes nothing.
    if (chosen >= std::size(kColours)) return;
    account.SetColor(GlueColorRefToColor(kColours[chosen].colour));
    account.Save();
}
