#pragma once

#include "activity/pass/BattlePassSubSystem.h"
#include "ui/widgets/UITableView.h"

struct BattlePassLevelData;

// A level of the season's track as the player sees it: its number, and what there is for him on both sides.
class BattlePassRewardItem : public UITableViewCell {
public:
    void Init(int pass, const BattlePassLevelData& level, const Callback<PassSide>& tapped);
};
