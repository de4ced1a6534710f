#pragma once
// The pages of a form on the screen, before they are printed.

#include <span>

struct FormContent;
struct PaperSlip;

bool PreviewForm(const FormContent& content);  // until it is closed; true: with "Print"
bool PreviewForms(std::span<const FormContent> forms);
bool PreviewSlips(std::span<const PaperSlip> slips);
