#pragma once

#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"

// Everything that is saved.
class StorageTree : public StorageBase {
public:
    // Members are built in this order, and each is handed the tree while those below it do not
    // exist yet.
    StorageCommon Common{this, "StorageCommon"};
    StorageMain Main{this, "StorageMain"};
    StorageTovel Tovel{this, "StorageTovel"};
    StorageM3Game M3Game{this, "StorageM3Game"};
};
