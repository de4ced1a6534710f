#pragma once
// The small company of the bills' tests, and a second program that works in it.

#include <spawn.h>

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

    pid_t StartPlaying(const std::string& lines) {
        const std::string script = PathOf("other.play"), company = PathOf("books.brn");
        Write(script, lines);
        const char* arguments[] = {kBrennickProgram, "play", script.c_str(), company.c_str(), nullptr};
        pid_t other = 0;
        EXPECT_EQ(
            posix_spawn(&other, kBrennickProgram, nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        return other;
    }
    static void Kill(pid_t other) {
        kill(other, SIGKILL);
        waitpid(other, nullptr, 0);
    }
};
