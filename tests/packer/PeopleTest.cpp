/*
 * Writes a small character sheet and a people.json into a folder of its own, lets People build the
 * templates and reads back which parts a pose switches on. Moves() turns both success and refusal
 * into a string, so the tests compare plain text. The pose asked for has to be in that text,
 * unless the file is refused.
 */
#include "packer/People.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "packer/Sources.h"

namespace {

namespace fs = std::filesystem;

class PeopleTest : public testing::Test {
protected:
    PeopleTest() {
        fs::create_directories(folder_ / "drawings");
        std::ofstream sheet(folder_ / "drawings/characters.svg");
        // The sheet has arm_left and arm_left_up but nothing for the right arm, which is still
        // expected to rise below.
        sheet << R"(<svg width="900" height="900"><g id="nora" data-neck="210 300" data-shoulder="150 360">)";
        for (const char* part :
             {"hair_back", "body", "head", "eyes_open", "eyes_closed", "eyes_happy", "mouth_smile",
              "mouth_talk", "brow_left", "brow_right", "arm_left", "arm_left_up"})
            sheet << "<svg id=\"nora_" << part
                  << R"(" width="40" height="20" viewBox="200 290 40 20"></svg>)";
        sheet << "</g></svg>";
    }
    ~PeopleTest() override { fs::remove_all(folder_); }

    // What a pose moves of her, or why it is refused.
    std::string Moves(const std::string& pose, const std::string& text) {
        // The unnamed stream closes at the end of this statement, so the file is complete before
        // People reads it.
        std::ofstream(folder_ / "people.json") << text;
        try {
            const packer::People people(folder_, folder_ / "people.json");
            const auto nora = nlohmann::json::parse(people.Templates().at("Prefabs/StorySpine/nora"));
            std::string moved;
            // A part counts if its last key sets active to 1; the first seven characters of its
            // path are cut off.
            for (const auto& move : nora["states"][pose]["moves"])
                if (move["what"] == "active" && move["keys"].back()[1] == 1)
                    moved += move["node"].get<std::string>().substr(7) + " ";
            return moved;
        } catch (const packer::Refused& refused) {
            return refused.lines.begin()->substr(refused.lines.begin()->find("people.json"));
        }
    }

    const fs::path folder_ = testing::TempDir() + "people" + std::to_string(getpid());
};

TEST_F(PeopleTest, HabitsLieOverThePosesOfAll) {
    // One brace is left open, so that a case can close it at once or add people first.
    const std::string poses = R"({"poses": {"idle": {}, "wave": {"eyes": "happy", "arms": ["up", "hip"]}})";
    EXPECT_EQ(Moves("idle", poses + "}"), "");
    // She has no picture with a hand at the hip.
    EXPECT_EQ(Moves("wave", poses + "}"), "Face/Nod/Eyes/happy Arms/Left/Shoulder/up ");
    // Her "always" replaces the arms of the wave but leaves its happy eyes.
    EXPECT_EQ(Moves("wave", poses + R"(, "people": {"nora": {"always": {"arms": ["down", "up"]}}}})"),
              "Face/Nod/Eyes/happy Arms/Right/Shoulder/up ");
    // Here "always" takes away the happy eyes, and her own wave lowers both arms.
    EXPECT_EQ(
        Moves(
            "wave",
            poses +
                R"(, "people": {"nora": {"always": {"eyes": "open"}, "wave": {"arms": ["down", "down"]}}}})"),
        "");
}

TEST_F(PeopleTest, SlipsAreNamed) {
    EXPECT_EQ(Moves("a", R"({"poses": {"a": {"mouth": "wide"}}})"),
              "people.json: nora: a: the sheet has no mouth_wide");
    EXPECT_EQ(Moves("a", R"({"poses": {"a": {"arms": ["dwon", "up"]}}})"),
              "people.json: nora: a: nobody's arm is \"dwon\"");
    EXPECT_EQ(Moves("a", R"({"poses": {"a": {"eye": "open"}}})"),
              "people.json: nora: a: eye: is not known here");
    // Names are compared with their case: the sheet has nora, not Nora.
    EXPECT_EQ(Moves("a", R"({"poses": {}, "people": {"Nora": {}}})"),
              "people.json: Nora: is not on the sheet");
}

}  // namespace
