#pragma once

#include "framework/CountedHold.h"

// The player is to see something undisturbed, such as the film or a look back at his finished room: nothing
// comes up by itself for as long as this is kept. It says nothing about taps, as TouchMaskHold does.
class AttentionHold : public CountedHold<AttentionHold> {};
