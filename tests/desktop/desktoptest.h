#pragma once
// The invoice window on the desktop, and a person at its keyboard.

#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/windowplaces.h"
#include "tests/desktop/invoiceform.h"
#include "tests/support/keys.h"

class DesktopTest : public testing::Test {
  protected:
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
    void SetUp() override {
        ScriptThread::Step(
            [] { WindowPlaces::KeepMaximised("layout600", false); });  // so that the desk shows
        form.Open();
    }
    void TearDown() override { form.Close(); }

    InvoiceForm form;
};
