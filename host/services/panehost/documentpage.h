#pragma once
// A page of a PDF file, or a picture file, as a picture to show. PDF pages are drawn by the program pdftoppm.

#include <string>

#include "host/ground/base/system.h"

// The path may end with hints for a viewer ("#view=Fit"), which are no part of it. Pages count from 1. The
// picture fits the room; it is empty when there is no such file or page.
HostBitmap DrawDocumentPage(const std::string& path, bool isPdf, int32_t page, int32_t width, int32_t height);
