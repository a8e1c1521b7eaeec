/*
 * Tests four ways to tell listeners something. EventDispatcher queues its events by key and
 * delivers them in the next frame, so those tests call Frame before they look. EventManager,
 * GameEventDispatcher and the notices of a single object deliver within the call. Listeners write
 * to the Recorder, whose text gives both who heard something and in which order. A hook in
 * Listener lets a test subscribe, leave, destroy or throw in the middle of a delivery.
 */
#include <gmock/gmock.h>

#include <stdexcept>
#include <thread>

#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "core/events/spare/EngineSubject.h"
#include "core/events/spare/GameEventDispatcher.h"
#include "support/World.h"

namespace {

class CoinEvent : public BaseEvent {
public:
    explicit CoinEvent(int coins) : BaseEvent("COINS"), coins(coins) {}
    int coins;
};

// Writes down what it hears, and does what a test wants done then.
class Listener : public Object {
public:
    explicit Listener(std::string name) : name_(std::move(name)) {}
    void OnEvent(const BaseEvent& event) {
        // Finds the coins only if the event is still a CoinEvent when it arrives. Queued events
        // are temporaries in these tests, so the queue has to keep their full type.
        const auto* coins = dynamic_cast<const CoinEvent*>(&event);
        Recorder::Say(name_ + ":" + (coins ? std::to_string(coins->coins) : event.type));
        // Comes after the record, so what was heard is written down even if the hook throws.
        if (hearing) hearing();
    }
    void OnLogin(const LoginEvent&) { OnEvent(BaseEvent("login")); }
    std::function<void()> hearing;

private:
    std::string name_;
};

class EventTest : public WorldTest {
protected:
    void Listen(const std::string& key, Listener& listener) {
        events.AddEventListener(key, Bound(&listener, &Listener::OnEvent));
    }
    void Leave(const std::string& key, Listener& listener) {
        // Makes a new Bound, which must equal the one from Listen: object and method count, not
        // the instance.
        events.RemoveEventListener(key, Bound(&listener, &Listener::OnEvent));
    }

    EventDispatcher& events = EventDispatcher::Instance();
    Listener anna{"Anna"}, ben{"Ben"};
};

TEST_F(EventTest, WaitsForTheNextFrameAndKeepsTheOrder) {
    // Nobody listens yet, which the result false tells.
    EXPECT_FALSE(events.DispatchEvent(CoinEvent(1)));
    Listen("COINS", anna);
    Listen("COINS", ben);
    Listen("HOME", ben);
    ben.hearing = [this] {
        ben.hearing = {};
        // Sent during the pass, this still arrives in the same frame, behind the coins that were
        // already waiting.
        EXPECT_TRUE(events.DispatchEvent("HOME"));
    };
    EXPECT_TRUE(events.DispatchEvent(CoinEvent(2)));
    EXPECT_TRUE(events.DispatchEvent(CoinEvent(3)));
    EXPECT_EQ(Recorder::Said(), "");
    Frame();
    EXPECT_EQ(Recorder::Said(), "Anna:2 Ben:2 Anna:3 Ben:3 Ben:HOME");
    Frame();
    EXPECT_EQ(Recorder::Said(), "");
}

TEST_F(EventTest, ListenersComeAndGo) {
    Listen("COINS", anna);
    Listen("COINS", ben);
    // Anna is entered twice and leaves once. She then hears each event once and still before Ben,
    // so her first entry is the one that stays.
    Listen("COINS", anna);
    Leave("COINS", anna);
    anna.hearing = [this] { Leave("COINS", ben); };  // He still hears of what is being told now.
    events.DispatchEvent(CoinEvent(1));
    events.DispatchEvent(CoinEvent(2));
    Frame();
    EXPECT_EQ(Recorder::Said(), "Anna:1 Ben:1 Anna:2");

    // With true the new listener takes the place of all others of this key: Anna no longer hears
    // the next event.
    events.AddEventListener("COINS", Bound(&ben, &Listener::OnEvent), true);
    events.DispatchEvent(CoinEvent(3));
    Frame();
    EXPECT_EQ(Recorder::Said(), "Ben:3");

    events.DispatchEvent(CoinEvent(4));
    // Who listens is decided on delivery. The event is already queued, but its last listener is
    // gone before the frame.
    Leave("COINS", ben);
    Frame();
    EXPECT_FALSE(events.DispatchEvent(CoinEvent(5)));
    EXPECT_EQ(Recorder::Said(), "");

    Listen("COINS", anna);
    events.clearEvent();
    EXPECT_FALSE(events.DispatchEvent(CoinEvent(6)));
}

TEST_F(EventTest, NeitherAFailingNorADeadListenerDisturbsTheOthers) {
    auto claire = std::make_unique<Listener>("Claire");
    Listen("COINS", anna);
    Listen("COINS", *claire);
    Listen("COINS", ben);
    Listen("CLAIRE", *claire);
    anna.hearing = [&] {
        // Claire is next in line when she is destroyed. Her entry must be passed over, and the
        // exception mustn't keep Ben from his turn.
        claire = nullptr;
        throw std::runtime_error("no purse");
    };
    events.DispatchEvent(CoinEvent(1));
    Frame();
    EXPECT_EQ(Recorder::Said(), "Anna:1 Ben:1");
    EXPECT_EQ(Errors(), "a listener of an event failed: no purse");
    // Her entry was the only one for this key, and a dead listener counts as none.
    EXPECT_FALSE(events.DispatchEvent("CLAIRE"));
}

TEST_F(EventTest, ASlowPassLosesNothingThatOtherThreadsTell) {
    int heard = 0;
    Listen("SLOW", anna);
    // A plain int will do: the threads only queue, and the listener runs in the pass itself.
    events.AddEventListener("COUNT", [&](const BaseEvent&) { ++heard; });
    std::vector<std::thread> threads;
    anna.hearing = [&] {
        // Joining inside the listener would hang if DispatchEvent waited for the pass to end. All
        // 4 * 100 events are heard in the same frame, though they were queued during it.
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([&] {
                for (int j = 0; j < 100; ++j) EXPECT_TRUE(events.DispatchEvent("COUNT"));
            });
        for (auto& thread : threads) thread.join();  // They end although the pass is still under way.
    };
    events.DispatchEvent("SLOW");
    Frame();
    EXPECT_EQ(heard, 400);
    Recorder::Said();
}

TEST_F(EventTest, ANoticeReachesWhoeverSubscribedBeforeIt) {
    auto& notices = EventManager::Instance();
    const auto annas = Bound(&anna, &Listener::OnLogin), bens = Bound(&ben, &Listener::OnLogin);
    notices.Subscribe<LoginEvent>(annas);
    // Unlike the entries in EventDispatcher, a repeated subscription counts once.
    notices.Subscribe<LoginEvent>(annas);
    notices.Subscribe<LoginEvent>(bens);
    anna.hearing = [&] {
        // Ben still gets the notice under way and misses the next one.
        notices.Unsubscribe<LoginEvent>(bens);
        throw std::runtime_error("who?");
    };
    notices.Trigger<LoginEvent>().Trigger();
    EXPECT_EQ(Recorder::Said(), "Anna:login Ben:login");
    notices.Trigger<LoginEvent>().Trigger();
    EXPECT_EQ(Recorder::Said(), "Anna:login");
    // Addresses one callback directly, subscribed or not: Ben has left by now and hears it all the
    // same, and Anna doesn't.
    notices.Trigger<LoginEvent>().Notify(bens);
    EXPECT_EQ(Recorder::Said(), "Ben:login");
    EXPECT_EQ(Errors(), "a subscriber of a notice failed: who?\na subscriber of a notice failed: who?");
}

TEST_F(EventTest, ANoticeTellsWhatItWasFilledWith) {
    auto& notices = EventManager::Instance();
    notices.Subscribe<AdsOnCurrencySpend>([](const AdsOnCurrencySpend& notice) {
        Recorder::Say(notice.name + ":" + std::to_string(notice.cut));
    });
    notices.Subscribe<ConnectResServerFailEvent>(
        [](const ConnectResServerFailEvent& notice) { Recorder::Say(notice.Error); });
    // Data fills the notice and the last Trigger sends it. A spending of 5 gives a cut of 5, one
    // of -5 gives 0.
    for (const int spent : {5, -5}) notices.Trigger<AdsOnCurrencySpend>().Data("coins", spent).Trigger();
    notices.Trigger<ConnectResServerFailEvent>().Data("silence").Trigger();
    EXPECT_EQ(Recorder::Said(), "coins:5 coins:0 silence");
}

TEST_F(EventTest, PlainArgumentsReachTheirListenersAtOnce) {
    auto& calls = GameEventDispatcher::Instance();
    calls.AddListener("COINS", Callback<int, bool>([](int coins, bool isGift) {
                          Recorder::Say(std::to_string(coins) + (isGift ? " given" : " won"));
                      }));
    calls.Dispatch("COINS", 5, true);
    calls.Dispatch("NOBODY", 5);
    EXPECT_EQ(Recorder::Said(), "5 given");
    // The listener expects an int and a bool. With the int alone it isn't called, and an error
    // that names the key is logged.
    calls.Dispatch("COINS", 5);
    Forgive(testing::HasSubstr("COINS"));  // It takes others.

    const Callback<const BaseEvent&> annas = Bound(&anna, &Listener::OnEvent);
    const BaseEvent event("home");
    calls.AddListener("HOME", annas);
    // The type is spelled out to agree with the reference that the callback takes.
    calls.Dispatch<const BaseEvent&>("HOME", event);
    calls.RemoveListener("HOME", annas);
    calls.Dispatch<const BaseEvent&>("HOME", event);
    EXPECT_EQ(Recorder::Said(), "Anna:home");
}

TEST_F(EventTest, AnObjectHasNoticesOfItsOwn) {
    using Notices = SceneObject_EngineSubject;
    SceneObject &lamp = SceneObject::Make("Lamp"), &chair = SceneObject::Make("Chair");
    for (SceneObject* object : {&lamp, &chair}) object->Add<EngineSubject>();
    const auto annas = Bound(&anna, &Listener::OnLogin);
    EXPECT_TRUE(Notices::Subscribe<LoginEvent>(&lamp, annas));
    // Each object keeps its own subscribers, so what the chair tells doesn't reach those of the
    // lamp.
    Notices::Notification<LoginEvent>(&chair).Trigger();
    EXPECT_EQ(Recorder::Said(), "");
    LoginEvent notice = Notices::Notification<LoginEvent>(&lamp);
    EventSpawner::Trigger(&notice);
    // Null is ignored.
    EventSpawner::Trigger(nullptr);
    EXPECT_EQ(Recorder::Said(), "Anna:login");
    EXPECT_TRUE(Notices::Unsubscribe<LoginEvent>(&lamp, annas));
    Notices::Notification<LoginEvent>(&lamp).Trigger();
    EXPECT_EQ(Recorder::Said(), "");

    // Without an EngineSubject, or without any object, nobody can subscribe; the notice can still
    // be triggered and reaches no one.
    for (const SceneObject* without : {&SceneObject::Make("Wall"), static_cast<SceneObject*>(nullptr)}) {
        EXPECT_FALSE(Notices::Subscribe<LoginEvent>(without, annas));
        Notices::Notification<LoginEvent>(without).Trigger();
    }
}

}  // namespace
