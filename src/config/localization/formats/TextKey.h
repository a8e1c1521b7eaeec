#pragma once

#include "config/tables/formats/PackName.h"

// The key of a text, in a column of a table or a field of a template: "UI_button_ok". The words themselves
// are looked up when they are shown, never while something loads.
using TextKey = PackName<"text">;
