/*
 * Queues itself when constructed, runs once and then deletes itself, so it must be made with new.
 */
#include "host/books/hostservices/appmsg.h"

#include "host/ground/base/messageloop.h"

AppMsg::AppMsg() {
    MessageLoop::Post([this] {
        ProcessMsg();
        delete this;
    });
}
