#pragma once

#include "config/segmentation/ConfigManagerBase.h"
#include "config/tables/formats/GlobalTable.h"

// The row "global", and what the server gives a group of players in its place: how a level feels. Whatever a
// player owns, pays, wins or waits for is the same for everybody.
class GlobalDataModule : public ConfigManagerBase {
public:
    // Takes the table's row. It holds from the next InitConfig on.
    void SetTable(const GlobalDataJson& row) { table_ = row; }
    // The values in use.
    const GlobalDataJson& Values() const { return values_; }

    std::string Guid() const override { return "globaldata"; }
    int VersionMinIOS() const override { return 1; }
    int VersionMinAndroid() const override { return 1; }
    bool HasGroup(int groupId) const override { return groupId == 0; }  // The table itself.
    void InitConfig(const ConfigMetaData* metaData, const std::string& jsonData) override;

private:
    // What is wrong with a document; empty when nothing is.
    static std::string CheckTable(const std::string& jsonData);

    GlobalDataJson table_, values_;
    std::string refused_;  // The last document of no use, which is named once.
};
