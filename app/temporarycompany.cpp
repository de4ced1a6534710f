/*
 * Makes a folder named after the process in the system's temporary folder, and removes it with all
 * that it holds.
 */
#include "app/temporarycompany.h"

#include <unistd.h>

TemporaryCompany::TemporaryCompany()
    : m_folder(std::filesystem::temp_directory_path() / ("brennick-" + std::to_string(getpid()))) {
    std::filesystem::create_directories(m_folder);
}

TemporaryCompany::~TemporaryCompany() {
    // With an error code the removal reports instead of throwing, as a destructor has to.
    std::error_code ignored;
    std::filesystem::remove_all(m_folder, ignored);
}
