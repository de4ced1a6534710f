#pragma once
// The books as text, for play scripts.

#include <string>

std::string BalancesAsText();
std::string BalanceAsText(
    const std::string& account);  // "1,250.00"; empty: there is no such account
                                  // every account with its balance, and their sum, which is zero

// The lines of an account, by its name; false: there is no such account.
bool AccountAsText(const std::string& name, std::string& text);
