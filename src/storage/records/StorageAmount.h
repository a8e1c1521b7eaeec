#pragma once

#include "storage/Saved.h"

class RandomSource;

// How many coins or diamonds the player has. The save holds two numbers in its place, and how it falls into
// them is drawn anew with each change: nobody finds his coins by searching the file for them.
class StorageAmount : public StorageBase {
public:
    using StorageBase::StorageBase;

    int GetValue() const { return Sum(eighth_, rest_); }
    // What the two numbers of a save mean.
    static int Sum(float eighth, int rest);
    // Less than nothing is nothing.
    void SetValue(int value);
    void SetValue(int value, RandomSource& chance);

private:
    Saved<float, Plain> eighth_{this, "_vc0"};  // Of the first part.
    Saved<int, Plain> rest_{this, "_vc1"};
};
