#pragma once
// The pages of a form on the screen, before they are printed.

struct FormContent;

bool PreviewForm(const FormContent& content);  // until it is closed; true: with "Print"
