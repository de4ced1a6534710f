/*
 * Adds to the payables tests what the tools' tests share: storing vendors, changing stored
 * records, answering messages and ending a second program. Records are changed in a fresh copy on
 * the script's thread, so objects a test already holds keep their old values.
 */
#pragma once
// The small company of the bills' tests, and a second program that works in it.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "tests/payables/payablestest.h"

struct ToolsTest : PayablesTest {
    static CName MakeVendor(const std::string& name, const CCurrency& currency = {}) {
        CName vendor;
        vendor.SetName(name.c_str());
        vendor.SetType(KxEnumerations::kNameVendor);
        if (currency.IsValid()) vendor.SetCurrency(currency);
        EXPECT_TRUE(vendor.Save());
        return vendor;
    }

    // The write lock is taken before the change and released after the save. type_identity_t lets
    // a lambda be passed, as Record is then deduced from the first argument alone.
    template <class Record>
    static void Change(const Record& stored,
                       const std::function<void(std::type_identity_t<Record>&)>& change) {
        ScriptThread::Step([&] {
            Record record(stored.GetRecNum());
            LockReturnInfoType lock;
            EXPECT_TRUE(record.AcquireWriteLock(&lock));
            change(record);
            EXPECT_TRUE(record.Save());
            record.ReleaseWriteLock();
        });
    }

    // "20.00 30.00"
    static std::string CostAndPrice(const CItem& item) {
        const CItem stored(item.GetRecNum());
        return (Money2Str(stored.GetUnitCost(), kMoneyRate) + " " +
                Money2Str(stored.GetSalesPrice(), kMoneyRate))
            .c_str();
    }

    void Told(const char* text, const char* answer = "OK") {
        EXPECT_THAT(user.Message(), HasSubstr(text));
        user.Answer(answer);
    }

    static void Kill(pid_t other) {
        kill(other, SIGKILL);
        // Waits for the end, so nothing is written after the return.
        waitpid(other, nullptr, 0);
    }
};
