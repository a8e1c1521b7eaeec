#pragma once

#include "ui/widgets/UITableView.h"

// What comes after the last level of the season's track, again and again.
class BattlePassFinalRewardItem : public UITableViewCell {
public:
    void Init(int pass, const Callback<>& tapped);
};
