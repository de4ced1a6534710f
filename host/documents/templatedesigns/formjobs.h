#pragma once
// Forms whose content is ready, on their way to paper; for this folder alone.

#include <span>

#include "host/documents/pageoutput/formcontent.h"
#include "host/ground/base/ids.h"

// In one job, each on pages of its own. False: the user has cancelled, or was told why.
bool PrintForms(std::span<const FormContent> forms, const QString& title, TViewType view);
bool WriteContentPDF(const FormContent& content, const char* path);
