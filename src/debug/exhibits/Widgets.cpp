// Switches, lists and whatever else can be touched.

#include <fmt/format.h>

#include <memory>

#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "ui/widgets/CurveAttr.h"
#include "ui/widgets/UIList.h"
#include "ui/widgets/spare/Arrow.h"
#include "ui/widgets/spare/ButtonLongPress.h"
#include "ui/widgets/spare/MBDrag.h"
#include "ui/widgets/spare/MirelScrollView.h"
#include "ui/widgets/spare/ReuseScrollView.h"
#include "ui/widgets/spare/UIPageable.h"
#include "ui/widgets/spare/UIProgress.h"
#include "ui/widgets/spare/UIReuseable.h"
#include "ui/widgets/spare/UIToggleButton.h"
#include "util/spare/RectTransformExtension.h"

namespace {

using Tapped = Exhibit::Tapped;

// Puts a new copy of a template into the place: "Drag" creates "Debug/Drag". The result is
// dereferenced at once, so the template has to exist.
SceneObject& Make(const std::string& name, SceneObject& place) {
    return *Templates::Create("Debug/" + name, &place);
}

// ---- Buttons, bars and pointers ----

Tapped Switch(SceneObject& place) {
    // The returned function shares ownership of the toggle, which therefore lives as long as the
    // button holds that function.
    const auto toggle = std::make_shared<UIToggleButton>(&Make("Switch", place),
                                                         UIToggleButton::InitInfo{.btnName = "Button",
                                                                                  .goStateOnName = "On",
                                                                                  .goStateOffName = "Off",
                                                                                  .goAnimName = "Knob",
                                                                                  .goPosOff = "PlaceOff",
                                                                                  .goPosOn = "PlaceOn"});
    return [toggle] { toggle->Toggle(!toggle->On()); };
}

Tapped Progress(SceneObject& place) {
    constexpr int most = 10;
    const auto progress = std::make_shared<UIProgress>(&Make("Progress", place), "Fill", "Text");
    progress->SetData(0, most);
    // GetProgress() is compared as a share of the whole, while AnimateTo gets an amount out of
    // most. Below 1 a tap fills the bar to 10, and at 1 it empties it to 0.
    return [progress] { progress->AnimateTo(progress->GetProgress() < 1 ? most : 0, 1); };
}

Tapped HeldButton(SceneObject& place) {
    SceneObject& button = Make("LongPress", place);
    // The count lives in the handler itself, hence mutable. It goes up by one with each call of
    // onPress, so the label tells how often that came.
    const auto count = [label = Ref(button.GetAt<Label>("Count")), frames = 0]() mutable {
        label->text = std::to_string(++frames);
    };
    button.Get<ButtonLongPress>()->onPress.Add(count);
    // The button inside the scene takes the touches. An empty function keeps the frame's own
    // button switched off.
    return {};
}

Tapped PointingHand(SceneObject& place) {
    const SceneObject& target = Make("Thing", place);
    const auto arrow = Ref(&place.GetOrAdd<Arrow>());
    // The remainder is taken before the sum, so the taps go through LEFT + 0, 1, 2, 3 and then
    // LEFT again. This relies on the four sides following one another from LEFT on.
    const auto point = [arrow, target = Ref(&target), side = 0]() mutable {
        arrow->SetTarget(*target, Arrow::LEFT + side++ % 4, 0.3f);
    };
    return point;
}

Tapped BarOnACurve(SceneObject& place) {
    SceneObject& bar = Make("CurveBar", place);
    const auto fill = Ref(bar.GetAt<Image>("Fill"));
    return [curve = Ref(bar.Get<CurveAttr>()), fill] {
        // Bound before DoCurve starts, so that the curve already has the fill to write its share
        // to.
        curve->BindFunc(0, [fill](float share) { fill->filled = share; });
        curve->DoCurve();
    };
}

Tapped Corners(SceneObject& place) {
    UIRect& thing = *Make("Thing", place).Rectangle();
    return [thing = Ref(&thing), corner = 0]() mutable {
        constexpr AnchorType corners[] = {AnchorType::LEFT_TOP, AnchorType::RIGHT_TOP,
                                          AnchorType::RIGHT_BOTTOM, AnchorType::LEFT_BOTTOM};
        constexpr float edge = 12;
        // This is the area of the thing's parent, read anew at each tap, so a place that was laid
        // out differently since then is still met.
        const Rect place = thing->Owner().Parent()->Rectangle()->Area();
        // Leaves an edge of 12 on all sides: a place of 200 by 100 at 0, 0 gives a room of 176 by
        // 76 at 12, 12.
        const Rect room{place.x + edge, place.y + edge, place.width - 2 * edge, place.height - 2 * edge};
        // In the same order as corners, since one index picks from both. The top is the larger y:
        // the thing's upper left corner goes to the room's upper left corner, and so on clockwise.
        const Vec2 points[] = {
            {room.x, room.Top()}, {room.Right(), room.Top()}, {room.Right(), room.y}, {room.x, room.y}};
        RectTransformExtension::SetCornerPosition(*thing, corners[corner], points[corner]);
        corner = (corner + 1) % 4;
    };
}

// ---- What can be dragged ----

Tapped Drag(SceneObject& place) {
    const SceneObject& scene = Make("Drag", place);
    // Captured by value in both handlers below, so each has its own reference to the target.
    const auto grow = [target = Ref(scene.Find("Target"))](bool isOver) {
        target->SetScale(isOver ? 1.3f : 1);
    };
    auto* drag = scene.Find("Home/Thing")->Get<MBDrag>();
    drag->onEnterExitTarget.Add(grow);
    // The end of a drag brings the target back to its size whatever the flag says, so it doesn't
    // stay enlarged when no exit was reported before.
    drag->onDragEnd.Add([grow](bool) { grow(false); });
    return {};
}

Tapped Followers(SceneObject& place) {
    // The code adds nothing to this scene; what it does comes with its template.
    Make("Followers", place);
    return {};
}

Tapped CurvePlayer(SceneObject& place) {
    // The first scene is made here, when the function is built, and not at the first tap.
    return [place = Ref(&place), scene = Ref(&Make("CurvePlayer", place))]() mutable {
        scene->Destroy();
        // The reference has to follow the new scene, because the next tap destroys whatever it
        // points to.
        scene = &Make("CurvePlayer", *place);
    };
}

// ---- Lists ----

Tapped Pages(SceneObject& place) {
    const SceneObject& scene = Make("Pages", place);
    auto* pages = scene.Get<UIPageable>();
    pages->Init(*scene.Get<ScrollView>(), 3, 0);
    // Counts the taps and not the page in view: from page 0 the taps lead to 1, 2 and 0 again,
    // even if somebody has scrolled by hand in between.
    return [pages = Ref(pages), page = 0]() mutable { pages->GotoPage(page = (page + 1) % 3); };
}

class NumberedRow : public ReuseItemBase {
public:
    // A row is used again for other indices, so its text is set at each reload. Indices start at
    // 0: index 4 of 50 reads "5 of 50".
    void Reload(ReuseScrollView& list, int index) override {
        ReuseItemBase::Reload(list, index);
        Owner().Get<Label>()->text = fmt::format("{} of {}", index + 1, list.totalNumberItem);
    }
};
REGISTER_COMPONENT(NumberedRow);

Tapped ReusedRows(SceneObject& place) {
    Make("ReusedRows", place).Get<ReuseScrollView>()->Setup();
    return {};
}

// Those that can be seen have a coin each, and lend it to the others when they leave.
Tapped LentThings(SceneObject& place) {
    const SceneObject& scene = Make("LentThings", place);
    SceneObject& coin = Make("Thing", place);
    // The coin is just the pattern for what is lent, and isn't to be seen itself.
    coin.SetActive(false);
    // The pool belongs to the class and not to this scene, so it is emptied before the new places
    // are set up.
    UIReuseable::ClearPool();
    Layout::Refresh(*place.Parent()->Parent());  // From here on the place stays where it is.
    SceneObject& first = *scene.FindDeep("Place");
    // The first place serves as the pattern for twelve siblings and is hidden after the loop, or
    // there would be a thirteenth without a coin. The world area is handed over here, which is why
    // the layout has to be settled before.
    for (int i = 0; i < 12; ++i)
        first.Clone(first.Parent()).Add<UIReuseable>().Init(coin, place.Rectangle()->WorldArea(), {});
    first.SetActive(false);
    return {};
}

Tapped UnseenButtons(SceneObject& place) {
    const SceneObject& scene = Make("UnseenButtons", place);
    const auto text = Ref(scene.FindDeep("Text")->Get<Label>());
    // The name is copied into the handler, so a tap doesn't have to reach back to the button.
    for (MirelEmptyButton* button : scene.GetAll<MirelEmptyButton>())
        button->OnPointClick.Add([text, name = button->Owner().name] { text->text = name; });
    return {};
}

// InitUI has to come first, since the other two methods write through number_. The percentage is
// used as the scale unchanged: 0.5 shows a number at half its size.
class GrowingNumber : public UIListItem<int> {
    void InitUI(UISceneObjectWrapper& go) override { number_ = go.GetItem<Label>("Number"); }
    void OnBindData(const int& data) override { number_->text = std::to_string(data); }
    void OnDistancePercentFromViewCenter(float percent) override { number_->Owner().SetScale(percent); }

    Ref<Label> number_;
};

Tapped MiddleList(SceneObject& place) {
    const auto list = std::make_shared<UIList<GrowingNumber, int>>(
        &Make("MiddleList", place), "Viewport/Content/Cell", UIListLayout::Horizontal);
    list->SetDatas({1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
    // Any position beyond 0 leads back to the start, and from the start a tap goes to item 5. The
    // function shares ownership of the list and so keeps it alive.
    return [list] { list->SetScrollPos(list->GetScrollPos() > 0 ? 0 : list->GetItemPosition(5), 0.5f); };
}

// Each entry registers its own address as it is constructed, so the array has to be static. The
// order here doesn't matter for the pages, which go by name.
const Exhibit exhibits[] = {
    {"Switch", Switch},
    {"Progress", Progress},
    {"Counts while it is held", HeldButton},
    {"Hand from four sides", PointingHand},
    {"Bar on a curve", BarOnACurve},
    {"Laid by its corners", Corners},
    {"Drag the present", Drag},
    {"Drag the heart", Followers},
    {"Way on a curve", CurvePlayer},
    {"Pages", Pages},
    {"Rows that take turns", ReusedRows},
    {"Things that are lent", LentThings},
    {"Unseen buttons", UnseenButtons},
    {"Large in the middle", MiddleList},
};

}  // namespace
