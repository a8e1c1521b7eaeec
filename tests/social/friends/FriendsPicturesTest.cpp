/*
 * Walks through the windows about friends in a running game and takes a picture of each.
 * Gallery::Visit gets LookAround as its routine: first the share button at home, then the windows
 * for energy and signing in, and after mia is bound the three tabs for friends. TakeWindow closes
 * each window again, so that it doesn't cover the next.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/data/Preferences.h"
#include "network/account/AccountManager.h"
#include "social/friends/InviteBackgroundController.h"
#include "support/Gallery.h"
#include "support/Server.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The pauses give a window time to open and to close. The name is a copy, which the coroutine
// keeps across its waits.
Routine TakeWindow(const char* path, std::string name) {
    co_await RealSeconds(1);
    Gallery::Take("friends " + name);
    UIManager::Instance().CloseWindow(path, true);
    co_await RealSeconds(0.5f);
}

// He looks at the room alone, and keeps a picture of it.
Routine ShareTheRoom() {
    UIWindow* home = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMainGroup);
    home->SimulateButtonClick("Root/Bottom/MsgUI/BtnDisplayAll");
    co_await RealSeconds(1);
    Gallery::Take("friends room alone");
    home->SimulateButtonClick("Root/BtnDisplayReturn/BtnShare");
    co_await TakeWindow(UINameConst::UINotice, "share");
    home->SimulateButtonClick("Root/BtnDisplayReturn/BtnDisplayReturn");
    co_await RealSeconds(1);
}

Routine LookAround() {
    co_await ShareTheRoom();
    UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
    co_await TakeWindow(UINameConst::UIBuyEnergy, "energy");
    UIManager::Instance().OpenWindow(UINameConst::FBLoginFirst);
    co_await TakeWindow(UINameConst::FBLoginFirst, "sign in");
    Preferences::SetText("LocalSocialNetwork", "mia");
    // There is no callback, so the binding is watched frame by frame. The tabs have to come after
    // it, as a guest who opens them is asked to sign in first.
    AccountManager::Instance().BindFacebook({});
    while (!AccountManager::Instance().HasBindFacebook()) co_await NextFrame();
    using Window = InviteBackgroundController;
    for (const auto& [tab, name] :
         {std::pair(Window::Send, "give"), {Window::Ask, "ask"}, {Window::Invite, "invite"}}) {
        Window::Open(tab);
        co_await TakeWindow(UINameConst::InviteBackground, name);
    }
}

TEST(FriendsPictures, AreTaken) {
    const std::filesystem::path folder = testing::TempDir() + "friends" + std::to_string(getpid());
    {
        // It has a block of its own, so that the server is gone before its folder is removed.
        const ServerProcess server(folder);
        std::ofstream(folder / "config/mails.json") << "{}";
        Gallery::Visit(std::string(Gallery::WayHome) + "wins 15\n", LookAround,
                       {"--settings", server.Settings()});
    }
    std::filesystem::remove_all(folder);
}

}  // namespace
