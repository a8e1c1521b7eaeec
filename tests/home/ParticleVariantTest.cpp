/*
 * Checks how changes to a particle effect are written into a document and read from it into an
 * emitter. Serialize makes the document from plain settings, Deserialize lays it over an emitter,
 * and Changed compares the emitter before and after, so that a case names only what differs. The
 * first test takes the way through both, the second gives handwritten documents straight to
 * Deserialize.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/data/Json.h"
#include "engine/draw/Emitter.h"
#include "home/formats/ParticleSystemVariantUtils.h"
#include "support/World.h"

using testing::HasSubstr;

namespace {

using Tree = nlohmann::ordered_json;

class ParticleVariantTest : public WorldTest {
protected:
    static Tree Settings(const Emitter& emitter) {
        Tree settings = Tree::parse(Json::Write(&emitter, TypeOf<Emitter>()));
        // Written over by WriteColour, so the cases can state the colour as "#FF0000".
        settings["colour"] = WriteColour(emitter.colour);
        return settings;
    }
    // What a document changes of an effect with particles of 40 units that shrink to nothing.
    static Tree Changed(const std::string& document) {
        Emitter emitter;
        const Tree before = Settings(emitter);
        ParticleSystemVariantUtils::Deserialize(emitter, document);
        const Tree after = Settings(emitter);
        Tree changed = Tree::object();
        // A setting that is given the value it already had doesn't show up here, so the cases have
        // to use values other than the defaults.
        for (const auto& [name, value] : after.items())
            if (value != before[name]) changed[name] = value;
        return changed;
    }
};

TEST_F(ParticleVariantTest, EverySettingOfAnEffectCanDiffer) {
    // A lifetime from 1 to 2 becomes the middle 1.5 with a spread of 0.5, but a rate from 2 to 4
    // keeps only its middle, 3. Size keys are factors of the start size, 20 x 0.5 = 10 and 20 x 1
    // = 20, whichever of the two is named first. A gravity of 0.5 becomes 490.5, which makes 981
    // for a whole one.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"duration": 2, "loop": true})", R"({"duration": 2.0, "loop": true})"},
        {R"({"startLifetime": {"from": 1, "to": 2}})", R"({"life": 1.5, "lifeSpread": 0.5})"},
        {R"({"startSpeed": 30})", R"({"speed": 30.0, "speedSpread": 0.0})"},
        {R"({"startSize": 20})", R"({"sizes": [20.0, 0.0]})"},
        {R"({"startSize": 20, "size": {"keys": [0.5, 1]}})", R"({"sizes": [10.0, 20.0]})"},
        {R"({"size": {"keys": [0.5, 1]}, "startSize": 20})", R"({"sizes": [10.0, 20.0]})"},
        {R"({"startColor": "#FF0000"})", R"({"colour": "#FF0000"})"},
        {R"({"color": {"keys": ["#FF0000", "#00FF0000"]}})", R"({"colours": ["#FF0000", "#00FF0000"]})"},
        {R"({"gravityModifier": 0.5})", R"({"fall": 490.5})"},
        {R"({"simulationSpace": 1})", R"({"simulationSpace": "World"})"},
        {R"({"rateOverTime": {"from": 2, "to": 4}})", R"({"rate": 3.0})"},
        {R"({"rateOverDistance": 0.5})", R"({"rateOverDistance": 0.5})"},
        {R"({"angle": 20, "radius": 110})", R"({"spread": 20.0, "radius": 110.0})"},
        {R"({"sortingOrder": 7})", R"({"order": 7})"},
        {"{}", "{}"},
    };
    // Both sides are compared as plain json, which sorts its keys, because an ordered tree would
    // also compare their order.
    for (const auto& [settings, expected] : cases)
        EXPECT_EQ(nlohmann::json(Changed(ParticleSystemVariantUtils::Serialize(Tree::parse(settings)))),
                  nlohmann::json::parse(expected))
            << settings;
    // An unknown name, a word in place of a number and an empty list of keys stop the writing with
    // an exception. Reading only reports what it can't use, as the next test shows.
    for (const char* wrong : {R"({"taste": 1})", R"({"radius": "wide"})", R"({"color": {"keys": []}})"})
        EXPECT_THROW(ParticleSystemVariantUtils::Serialize(Tree::parse(wrong)), std::invalid_argument)
            << wrong;
}

TEST_F(ParticleVariantTest, WhatCantBeReadLeavesTheRestAlone) {
    // Readable by itself. Put beside something that isn't, it shows whether the rest still gets
    // through.
    const std::string radius = R"("Home.Core.PSShapeVariant": {"radius": {"use": true, "value": 9}})";
    // The first document has a section without its prefix, the setting prewarm and an entry None,
    // which are passed over without an error. The special variant is JSON inside a string: its
    // bursts of 3 and 4 add up to 7, and when that inner text is broken, the radius outside it
    // still counts. Only a document that is broken as a whole, or is no object, changes nothing.
    const struct {
        std::string document, changed, error;
    } cases[] = {
        {"{" + radius + R"(, "PSShapeVariant": {"angle": {"use": true, "value": 5}},
             "Home.Core.PSMainVariant": {"prewarm": {"use": true, "value": true}}, "Home.Core.None": 3})",
         R"({"radius": 9.0})", ""},
        {R"({"Home.Core.PSMainVariant": {"duration": {"use": true, "value": "long"}, "loop": true}, )" +
             radius + "}",
         R"({"radius": 9.0})", "can not Deserialize duration|type_error"},
        {R"({"Home.Core.PSSpecialVariant": "{\"use_bursts\": true, \"bursts\": [{\"count\": 3}, {\"count\": 4}], )"
         R"(\"use_shareMaterial\": true, \"shareMaterial\": \"A/b\"}"})",
         R"({"burst": 7, "sprite": "A/b"})", ""},
        {R"({"Home.Core.PSSpecialVariant": "{\"use_bursts\"", )" + radius + "}", R"({"radius": 9.0})",
         "no valid JSON"},
        {"{" + radius, "{}", "can't be read"},
        {"[1]", "{}", "can't be read"},
        {"", "{}", "can't be read"},
    };
    for (const auto& [document, changed, error] : cases) {
        EXPECT_EQ(nlohmann::json(Changed(document)), nlohmann::json::parse(changed)) << document;
        // Takes the expected error away before the check below, which then fails for any other
        // one.
        if (!error.empty()) Forgive(testing::ContainsRegex(error));
        EXPECT_EQ(Errors(), "") << document;
    }
}

}  // namespace
