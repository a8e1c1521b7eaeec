#pragma once

#include "framework/Singleton.h"

template <class K, class V>
class StorageDictionary;

// The props that the player takes into a level, by the number of their resource.
class UserDataModel : public Singleton<UserDataModel> {
public:
    int GetResourceAmount(int resourceId) const;
    // Less than nothing is nothing. With disEvent the buttons of the level hear of it.
    void SetResourceAmount(int resourceId, int amount, bool disEvent);
    StorageDictionary<int, int>& Bag() const;

private:
    friend class Singleton<UserDataModel>;
};
