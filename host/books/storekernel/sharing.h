#pragma once
// What the program puts beside a company, or in its place, is for everybody who may open the company: it gets
// its group and its rights, whoever was there first.

#include <sys/stat.h>

#include <string>

void ShareLike(const struct stat& company, const std::string& made);  // a file or folder
void ShareWithCompany(const std::string& made);                       // the open one
