/*
 * Answers false whatever it is given and reads neither argument.
 */
#include "host/templatedesigns/formprinting.h"

bool WriteFormPDF(CTransaction&, const char*) {
    return false;
}
