#include "host/carddesk/cardpayments.h"

#include "host/apphost/application.h"

HINSTANCE GetMASInstance() {
    return GetKXWinInstance();
}
