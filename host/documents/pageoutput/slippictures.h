#pragma once
// The pages of slips for the screen: whole sheets, in points.

#include <QPicture>
#include <deque>
#include <span>

struct PaperSlip;

std::deque<QPicture> PicturesOf(std::span<const PaperSlip> slips);
