#pragma once
// What the lines of a stored transaction had used before they were voided, or had another item or customer
// for a while, is theirs again when they come back to it. The save asks whether that is still left; who
// offers orders or costs leaves out what stands there already.

class TargType;
class TransTag;

void TakeAgain(TransTag& trans, const TransTag& stored);
bool IsOfVoid(const TargType& line, const TransTag& stored);  // it was voided, and is being filled in again
