#pragma once
// Programs on several machines can't share the index of the log, which lies in the memory of one of them. So
// on a network drive a company opens for one program alone. For this folder alone.

#include <string>

bool IsOnNetworkDrive(const std::string& path);
// Who has the company open; empty: nobody.
std::string UserOfCompany(const std::string& path);
