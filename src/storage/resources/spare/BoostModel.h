#pragma once

struct BoostDataJson;

enum class BoostTypeEnum { E_None = 0 };

// One prop as the player's bag shows it: its row in the main table, and how many he has.
class BoostModel {
public:
    // The row stays where it is for as long as the tables do.
    explicit BoostModel(const BoostDataJson& config);

    // Counts again.
    void Refresh();
    static int GetBoostCount(int id);
    static int GetBoostFromIAPCount(int id);

    const BoostDataJson* StaticData;
    BoostTypeEnum TheBoostType;
    int Count = 0;
};
