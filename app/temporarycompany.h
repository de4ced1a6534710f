#pragma once
// A place for a company that nobody keeps: the file goes with this object.

#include <filesystem>
#include <string>

class TemporaryCompany {
  public:
    TemporaryCompany();
    TemporaryCompany(const TemporaryCompany&) = delete;
    TemporaryCompany& operator=(const TemporaryCompany&) = delete;
    ~TemporaryCompany();

    std::string Path() const { return m_folder / "Sample.brennick"; }

  private:
    std::filesystem::path m_folder;
};
