#pragma once

#include "storage/StorageManager.h"

// What two records of the same class hold changes places, and counts as one change. For what gives way
// because its time seems to have passed: when the clock was wrong, it can come back.
template <class Record>
void Exchange(Record& one, Record& other) {
    Record between;
    between.TakeOver(one);
    one.TakeOver(other);
    other.TakeOver(between);
    StorageManager::CountChange(true);
}
