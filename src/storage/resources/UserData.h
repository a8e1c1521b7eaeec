#pragma once

#include "framework/SubSystem.h"

// What the player owns, by the number of the resource.
class UserData : public GlobalSystem<UserData> {};
