/*
 * Declares two records without logic of their own: as a record is constructed, each field is tied
 * to it and to a text key.
 */
#pragma once

#include <cstdint>

#include "storage/Saved.h"
#include "storage/StorageBase.h"

// The result of a level and a sale. No save holds any yet.
class StorageTovelLevelResult : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Compared> Success{this, "success"};
    Saved<int, Compared> Score{this, "score"};
    Saved<int, Compared> BonusDiamond{this, "bonusDiamond"};
    Saved<bool, Compared> FragmentCollected{this, "fragmentCollected"};
};
class StorageTovelSale : public StorageBase {
public:
    using StorageBase::StorageBase;
    // The one field here with ComparedSave; the others take Compared, so mind the difference when
    // copying a line.
    Saved<int, ComparedSave> BuyCount{this, "buyCount"};
    Saved<std::int64_t, Compared> LastPopTime{this, "lastPopTime"};
    Saved<bool, Compared> IsIgnoreOpenType{this, "isIgnoreOpenType"};
};
