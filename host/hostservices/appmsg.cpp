/*
 * Hands ProcessMsg to the message loop and deletes itself afterwards, so create it with new.
 */
#include "host/hostservices/appmsg.h"

#include "host/base/messageloop.h"

AppMsg::AppMsg() {
    MessageLoop::Post([this] {
        ProcessMsg();
        delete this;
    });
}
