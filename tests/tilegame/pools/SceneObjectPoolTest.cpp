/*
 * Checks the pools that hand out copies of a template and take them back. Objects in use hang
 * below a stage and waiting ones below the pools' root, so the tests can count all there are and
 * see where each has gone. The cases cover growth, the order of reuse, objects that come back
 * twice or from elsewhere, objects destroyed along with their scene, making ahead, and a template
 * that doesn't exist.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "support/Global.h"
#include "support/World.h"
#include "tilegame/pools/SceneObjectPoolManager.h"

namespace {

// The pools of the tile game, and a template to fill them with.
class SceneObjectPoolTest : public WorldTest {
protected:
    SceneObjectPoolTest() { files["Tile"] = R"({"name": "Tile", "Recorder": {}})"; }

    // How many tiles there are, in use or waiting.
    std::size_t Made() const { return root.GetAll<Recorder>().size() + stage->GetAll<Recorder>().size(); }
    SceneObject& Spawn(const std::string& name = "Tile") {
        SceneObject& object = *pools.SpawnSceneObject("Tile");
        object.SetParent(stage.Get());
        object.name = name;
        return object;
    }

    SceneObject& root = SceneObject::Make("Pools");
    SceneObjectPoolManager pools{&root};
    Ref<SceneObject> stage = &SceneObject::Make("Stage");
};

TEST_F(SceneObjectPoolTest, EmptyPoolsGrowByTwiceAsManyAsTheLastTime) {
    pools.GetSceneObjectPool("Tile", 0);
    std::vector<std::size_t> made;
    for (int i = 0; i < 8; ++i) {
        EXPECT_TRUE(Spawn().IsActive());
        made.push_back(Made());
    }
    // The pool grows by 1, 2, 4 and 8, each time when a spawn finds it empty: the second spawn
    // brings the total to 3, the fourth to 7 and the eighth to 15.
    EXPECT_EQ(made, (std::vector<std::size_t>{1, 3, 3, 7, 7, 7, 7, 15}));
    // A pool that exists is returned as it is. The larger size makes no further tiles.
    EXPECT_EQ(&pools.GetSceneObjectPool("Tile", 100), &pools.GetSceneObjectPool("Tile", 0));
    EXPECT_EQ(Made(), 15u);
}

TEST_F(SceneObjectPoolTest, WhatComesBackWaitsBehindTheOthers) {
    pools.GetSceneObjectPool("Tile", 2);
    SceneObject& tile = Spawn("First");
    pools.RecycleSceneObject(&tile);
    EXPECT_FALSE(tile.IsActiveSelf());
    EXPECT_TRUE(tile.IsBelow(root));
    EXPECT_NE(&Spawn(), &tile);
    EXPECT_EQ(&Spawn(), &tile);
    EXPECT_TRUE(tile.IsActive());
    EXPECT_EQ(Made(), 2u);
}

TEST_F(SceneObjectPoolTest, RefusesWhatIsNotOut) {
    pools.GetSceneObjectPool("Tile", 1);
    SceneObject& tile = Spawn("Twice");
    pools.RecycleSceneObject(&tile);
    pools.RecycleSceneObject(&tile);
    Forgive(testing::HasSubstr("Twice"));
    Forgive(testing::HasSubstr("####"));  // Above and below it.
    EXPECT_EQ(&Spawn(), &tile);
    // The pool had one tile, and it is out again. If the second return had queued it once more,
    // the same tile would be handed out to two users.
    EXPECT_NE(&Spawn(), &tile) << "it was in the queue twice";

    Ref<SceneObject> foreign = &SceneObject::Make("Foreign", stage.Get());
    pools.RecycleSceneObject(foreign.Get());
    EXPECT_FALSE(foreign);
    EXPECT_EQ(Errors(), "Error: Game Object pool for Foreign does not exist. Destroying GameObject");
}

TEST_F(SceneObjectPoolTest, DoesNotGrowWithEachSceneThatTakesItsTilesAlong) {
    for (int scene = 0; scene < 10; ++scene) {
        std::vector<SceneObject*> tiles;
        for (int i = 0; i < 8; ++i) tiles.push_back(&Spawn());
        for (SceneObject* tile : tiles) tile->Destroy();
    }
    // 80 tiles have been handed out and destroyed by now. The growth must follow what is in use at
    // one time, not the sum over all scenes.
    EXPECT_LE(Made(), 16u);
}

TEST_F(SceneObjectPoolTest, ForgetsWhatWentWithItsScene) {
    pools.GetSceneObjectPool("Tile", 3);
    SceneObject& lost = Spawn();
    SceneObject& kept = Spawn();
    // Under the root this tile outlives the stage, while the other one is destroyed with it and is
    // still handed back afterwards.
    kept.SetParent(&root);
    stage->Destroy();
    pools.RecycleSceneObject(&lost);
    Frame();

    pools.RecycleAllSpawnedObjects();
    EXPECT_FALSE(kept.IsActiveSelf());
    // Now the waiting tiles are destroyed behind the pool's back. The next spawn has to pass over
    // them and still deliver one.
    for (const auto& waiting : root.Find("Tile")->Children()) waiting->DestroyAfter(0);
    Frame();
    EXPECT_NE(pools.SpawnSceneObject("Tile"), nullptr);
}

TEST_F(SceneObjectPoolTest, TilesAreMadeAheadFromTheNextFrameOn) {
    Routines routines;
    pools.PreloadSceneObjectAsync("Tile", 5, [] { Recorder::Say("ready"); });
    pools.PreloadSceneObjectAsync("Nothing", 5, [] { Recorder::Say("never"); });
    EXPECT_EQ(Made(), 0u);
    // Empties the record, so that what is read after the frame was said during it.
    Recorder::Said();
    Frame();
    EXPECT_EQ(Made(), 5u);
    EXPECT_TRUE(Recorder::Said().ends_with("ready"));
    EXPECT_EQ(Errors(), "there is no template Nothing\n!!!!!!!!!!! prefab丢失:Nothing is missing");
    EXPECT_EQ(pools.Root()->ChildCount(), 2u);
}

TEST_F(SceneObjectPoolTest, WithoutATemplateNothingIsHandedOut) {
    pools.GetSceneObjectPool("Nothing", 100);
    EXPECT_EQ(Errors(), "there is no template Nothing\n!!!!!!!!!!! prefab丢失:Nothing is missing");
    for (int i = 0; i < 40; ++i) EXPECT_EQ(pools.SpawnSceneObject("Nothing"), nullptr);
    // Each of the 40 tries reports two lines, which makes 80 lines with 79 breaks between them.
    EXPECT_EQ(std::ranges::count(Errors(), '\n'), 79) << "each try costs more than the one before";
}

}  // namespace
