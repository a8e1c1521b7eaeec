#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"
#include "storage/resources/ResData.h"
#include "tilegame/board/Match3Input.h"
#include "tilegame/board/rules/M3Board.h"

class BaseEvent;
class M3ItemView;
class M3LayerView;
struct HomeTileLevelConfig;

// Whether the player may use a prop: not yet, or now, or he has also been shown what it does.
enum class BoostUnlockState { Locking, NotPresented, UnLocked };

// The board of the open level: it lays out and deals the tiles, turns taps into moves, and shows what the
// rules decide with views, sounds and events. The rules themselves are in M3Board.
class M3GameManager : public Component, private M3Stage {
public:
    // What it needs of its scene.
    Ref<SceneObject> m_LayerRootTr;         // The layers hang below it.
    Ref<SceneObject> m_CollectionBannerTr;  // The row of seats, and its middle.
    Ref<SceneObject> m_CollectionCenterTr;
    Ref<Camera> m_GameCamera;
    Ref<Image> m_BGTexture;  // The home that the player comes from,
    Ref<Image> m_SkinBG;     // and what the player's tiles may bring in its place.
    FIELDS(M3GameManager, m_LayerRootTr, m_CollectionBannerTr, m_CollectionCenterTr, m_GameCamera,
           m_BGTexture, m_SkinBG)

    // None outside the scene of a level.
    static M3GameManager* Instance() { return instance_.Get(); }

    // ---- A level, from its making to its end ----

    // Lays out and deals the current level. It begins when it is asked to, or was already; a retry at once.
    void CreateLevel(bool retry);
    // The layers glide in, and then the player may begin. Before there is a board it is remembered.
    void StartLevel(bool retry);
    // Makes a level and begins it.
    void PlayLevel();
    // Takes the board away, with everything that is under way on it.
    void CleanLevel();
    // What is counted in a level begins anew, and the wait for its first hint.
    void ResetConfig();
    // Takes the row of seats out of sight, with the display that marks its place.
    void HideBar();
    // Whether taps count now.
    bool IsPlaying() const { return isPlaying_; }

    // ---- Play ----

    // Once a frame, unless the level is paused.
    void GameUpdate(float deltaTime);
    // Where a finger reaches an open tile now, in pixels; none while it wouldn't move it.
    std::optional<Vec2> PlaceToTouch(int id) const;
    // Taps the tile of this number for the player; the guide shows him so what to do.
    void ManualClickItem(int id);
    // The player has done something: he needs no hint for a while.
    void ResetHintTime() { m_HintTime_ = 0; }
    // The player has chosen something else to trail behind his tiles.
    void RefreshTailEffect();
    const M3Board& Board() const { return board_; }
    M3GameCollectionBanner& CollectionBanner() { return board_.Banner(); }

    // ---- Props, by the number of their resource. M3GameHelper uses them ----

    static BoostUnlockState GetBoostUnlockState(int id);
    static void UnlockBoost(int id);
    static void PresentBoostUnlock(int id);

    // ---- Levels against the clock: M3GameManager.Clock.cpp ----

    // The clock starts with the first move.
    bool StartCountDown = false;
    // Whole seconds.
    int FastCrashLeftTime() const;
    void AddFastCrashTime(int seconds);
    // As at the beginning: nothing added, no quick triples, and all calls to come.
    void InitFastCrashConfig();
    // Seconds left at which the clock still has to call, most first. LevelDataModel takes out what is over.
    std::vector<int> FastCrashTip1Time;

    // ---- What the treasure box has given in this play: M3GameManager.Seats.cpp ----

    // Whole amounts, by resource.
    std::vector<ResData> GetAllTreasures() const;
    // Shows how something flies from there to its counter, which says `total` then. `arrived` runs in any
    // case.
    void TreasureGotFly(const SceneObject& from, int resource, float total, std::function<void()> arrived);

    void Created() override;
    void Started() override;
    void LateFrame() override;

    // ---- Spare: the game does without these ----

    // Makes a level anew as soon as there is a display, as when the scene has just opened.
    void InitCollectionBanner();

private:
    class Glows;
    using Handler = void (M3GameManager::*)(const BaseEvent&);
    static const std::vector<std::pair<const char*, Handler>>& Handlers();
    void OnPlayNextLevel(const BaseEvent&);
    void OnReplayCurrLevel(const BaseEvent&);
    void OnItemDropStarted(const BaseEvent& event);
    void OnItemBackFinished(const BaseEvent& event);
    void OnItemBeginCrash(const BaseEvent& event);
    void OnItemCrash(const BaseEvent& event);
    void OnVictory(const BaseEvent&);
    void OnBackStep(const BaseEvent& event);
    void OnAutoMatch(const BaseEvent&);
    void OnRefreshCurrLevel(const BaseEvent&);

    // ---- Making a level ----
    std::shared_ptr<const M3LevelLayout> GetCurLayout() const;
    void InitModel();
    int Difficulty() const;
    void ReadRandomState(const HomeTileLevelConfig& row);
    void InitView();
    static SceneObject& Spawn(const char* path, SceneObject& parent);
    void CleanTiles();
    Routine AwaitDisplay();
    Routine PlayIntro(bool retry);
    void BeginPlay(bool retry);
    void GoHome();

    // ---- What sits in the seats besides tiles, and the second board ----
    void CreateLevelItems();
    void ReLayout();
    Routine PlaySecondBoard();

    // ---- The clock, and quick triples ----
    void ReadTip1Time();
    void ShowCombo(Vec2 place);

    // ---- The scene around the board ----
    void InitLevelBG();
    void InitSkin();
    void FitScene();
    void CheckResChanged();
    static SceneObject& SeatsMarker();
    void FitCamera();
    void CalSeats();
    void FitBoard();

    // ---- Taps ----
    void SelectItem();
    void Select(M3Item* tile);
    M3Item* CheckTouchItem(Vec2 screen) const;

    // ---- Help: M3GameManager.Props.cpp, .Shuffle.cpp, .Revive.cpp ----
    void UpdateHint(float deltaTime);
    void HintProp();
    Routine Shuffle();
    Routine Whirl(std::vector<M3Item*> tiles);
    void BeginRevive(int tiles);
    Routine Revive(int tiles);
    Routine PlayWindow(const char* path);
    Routine SendTilesBack(int tiles);
    Routine FetchTriples();

    // ---- What the rules ask for ----
    void FlyToSeat(M3Item& item, int seat) override;
    void MoveToSeat(M3Item& item, int seat) override;
    void FlyToBoard(M3Item& item, bool slowly) override;
    void Refresh(M3Item& item) override;
    void FaceChanged(M3Item& item) override;
    void BlockerHit(M3BannerBlocker& blocker) override;
    void TreasureHit(M3BannerTreasure& treasure, const TreasureGiveOnce& reward) override;
    void TripleVanishes(const M3Triple& triple) override;
    void TripleGone(const M3Triple& triple, bool isLast) override;
    void RowFull() override;

    Routine Vanish(M3Triple triple);
    void PlayTriad(int seat);
    // A copy of the tile in front of all others, which plays this state.
    SceneObject* ShowOver(const M3Item& item, const char* state);
    Routine OfferRevive();
    void ShadeRow(bool isGrey);
    M3ItemView& ViewOf(const M3Item& item) const {
        return *(item.IsTile() ? items_ : m_LevelItemList_).at(item.index);
    }
    // Queues a notice about tiles; what it says when it arrives, or nothing when their board has gone.
    void Tell(const char* key, std::any tiles);
    template <class T>
    const T* TilesOf(const BaseEvent& event) const;

    inline static Ref<M3GameManager> instance_;

    M3Board board_{*this};
    Match3Input m_Input_;
    std::vector<Ref<M3LayerView>> layers_;
    std::vector<Ref<M3ItemView>> items_;            // By the numbers that the board gives its tiles,
    std::vector<Ref<M3ItemView>> m_LevelItemList_;  // and what else sits in the row.
    std::vector<Vec3> seats_;
    Vec2 m_LastScreen_;
    bool isCreated_ = false;     // There is a board that hasn't begun.
    bool isStartAsked_ = false;  // The board shall begin as soon as there is one.
    bool isPlaying_ = false;
    bool isFirstOfTwo_ = false;                 // Another board follows this one.
    std::map<int, float> m_AccBannerTreasure_;  // What the treasure box has given, by resource.
    int FastCrashAddedTime_ = 0;                // Seconds.
    int m_CurCombo_ = 0;                        // Quick triples in a row,
    float m_NextComboTime_ = 0;  // and until when the next one carries them on, in time of play.
    float m_HintTime_ = 0;       // Since the player has done something.
    double lastTriple_ = 0;      // When it vanished, and with which triad.
    int lastTriad_ = 0;

    // ---- Spare: the game does without these ----

    // The player's tiles look otherwise from now on.
    void OnChangeSkinTheme(const BaseEvent&);
};
