#pragma once

#include <string>

#include "ui/widgets/UIList.h"

class FriendHeadController;
class Label;

// What the player can do for a friend, or have from him.
struct FriendRow {
    enum class Type { Give, Take, Send, Ask };

    Type type = Type::Send;
    std::string id;  // Of the gift that waits, or of the friend.
    std::string name, avatarUrl;
};

// One row of the friends' lists: his face, his name, and the button.
class UIFriendItem : public UIListItem<FriendRow> {
public:
    using Tapped = Callback<const FriendRow&>;  // The context of their list.

    // As long as a row has room for; somebody without a name is a friend all the same.
    static std::string ShownName(const std::string& name);

private:
    void InitUI(UISceneObjectWrapper& go) override;
    void OnBindData(const FriendRow& row) override;

    Ref<FriendHeadController> head_;
    Ref<SceneObject> row_;
    FriendRow data_;
};
