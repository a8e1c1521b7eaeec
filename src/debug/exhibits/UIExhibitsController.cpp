/*
 * Shows the registered exhibits in a debug window, twelve to a page. Exhibits enter a shared list,
 * sorted by name, as they are constructed, and both the window and the debug options read that
 * list. For each exhibit of a page the window creates a frame from a template, lets the exhibit
 * build into its place and ties the function it returns to the frame's button. ShowExhibit checks
 * a name, opens the window and turns to the page with that exhibit.
 */
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "debug/Sources.h"
#include "debug/exhibits/Exhibit.h"
#include "debug/options/DebugOptions.h"
#include "engine/data/FileReader.h"
#include "engine/data/Resources.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "ui/UIManager.h"

namespace {

constexpr const char* path = "Debug/UIExhibits";
constexpr std::size_t placesAPage = 12;

// Made at the first call, so exhibits in other files can register during static initialization,
// whichever file comes first.
std::vector<const Exhibit*>& Exhibits() {
    static std::vector<const Exhibit*> exhibits;
    return exhibits;
}

// Their templates are read where they were written: whoever has this window has the sources, too.
std::optional<std::string> ReadTemplate(const std::string& asked, ResourceKind kind) {
    // Only what follows the last slash names the file: "Debug/Invitation" reads Invitation.json.
    // Other kinds and folders give none.
    const auto folder = asked.find("Debug/");
    if (kind != ResourceKind::Template || (folder != 0 && asked.find("Prefabs/UI/Debug/") != 0)) return {};
    static const std::filesystem::path templates = SourceFolder("src/debug/exhibits/templates");
    return FileReader::Read(templates / (asked.substr(asked.rfind('/') + 1) + ".json"));
}
const bool areTemplatesKnown = [] {
    Resources::SetSource(ReadTemplate);
    return true;
}();

// All pieces that have no way of their own to the screen, twelve a page.
class UIExhibitsController : public UIWindowController {
public:
    void ShowPageOf(std::string_view name) {
        const auto& all = Exhibit::All();
        const auto found = std::ranges::find(all, name, &Exhibit::name);
        // The thirteenth exhibit has index 12 and so lies on page 1, which the window shows as 2.
        Show(std::size_t(found - all.begin()) / placesAPage);
    }

private:
    void PrivateAwake() override {
        places_ = GetItem("Root/Places");
        BindWayOut("Root/BtnClose");
        // page_ is unsigned, so a step back adds Pages() - 1 and Show takes the remainder: from
        // page 0 of 3 this gives 2, the last.
        BindEvent("Root/ButtonPrevious", Bound(this, [this] { Show(page_ + Pages() - 1); }));
        BindEvent("Root/ButtonNext", Bound(this, [this] { Show(page_ + 1); }));
    }

    void OnOpenWindow(const Args&) override { Show(page_); }

    // Rounds up: 25 exhibits give 36 / 12 = 3 pages, 24 give 35 / 12 = 2.
    static std::size_t Pages() { return (Exhibit::All().size() + placesAPage - 1) / placesAPage; }

    // After the last one comes the first.
    void Show(std::size_t page) {
        const auto& all = Exhibit::All();
        // The remainder needs at least one registered exhibit, or Pages() is 0.
        page_ = page % Pages();
        SetText("Root/PageText", fmt::format("{} / {}", page_ + 1, Pages()));
        places_->DestroyChildren();
        const std::size_t end = std::min(all.size(), (page_ + 1) * placesAPage);
        for (std::size_t i = page_ * placesAPage; i < end; ++i) Guarded([&] { Fill(*all[i]); });
    }

    void Fill(const Exhibit& exhibit) {
        SceneObject* frame = Templates::Create("Debug/Exhibit", places_.Get());
        frame->name = exhibit.name;
        SetText("Name", std::string(exhibit.name), frame);
        SceneObject* place = GetItem("Place", frame);
        const Exhibit::Tapped tapped = exhibit.show(*place);
        auto* button = GetItem<Button>(place);
        // An exhibit that returns an empty function has nothing to do on a tap, so its button is
        // switched off.
        button->interactable = bool(tapped);
        // Asked after show has run: an exhibit that can be tapped but has built nothing yet would
        // leave an empty place.
        if (tapped && place->Children().empty()) Templates::Create("Debug/Invitation", place);
        if (tapped) button->tapped.Add(tapped);
    }

    Ref<SceneObject> places_;
    std::size_t page_ = 0;
};
REGISTER_WINDOW(UIExhibitsController);

std::string lastShown;

// An unknown name throws before lastShown changes or the window opens, so the option keeps the
// last name that was found.
void ShowExhibit(const std::string& name) {
    if (std::ranges::find(Exhibit::All(), name, &Exhibit::name) == Exhibit::All().end())
        throw std::invalid_argument(fmt::format("there is no \"{}\"", name));
    lastShown = name;
    if (auto* window = UIManager::Instance().OpenWindow<UIExhibitsController>(path)) window->ShowPageOf(name);
}

const DebugOption options[] = {
    {"Exhibits", "展品", [] { UIManager::Instance().OpenWindow(path); }, DebugOption::Hides},
    {"Exhibit", "展品名", DebugOption::Text{[] { return lastShown; }, ShowExhibit}},
};
const DebugOptions exhibits("展品 Exhibits", options);

}  // namespace

// The list keeps this address, so an exhibit has to stay where it was constructed. Inserting at
// the upper bound keeps the list sorted; equal names stay in the order of their construction.
Exhibit::Exhibit(std::string_view name, std::function<Tapped(SceneObject& place)> show)
    : name(name), show(std::move(show)) {
    auto& all = Exhibits();
    all.insert(std::ranges::upper_bound(all, name, {}, &Exhibit::name), this);
}

const std::vector<const Exhibit*>& Exhibit::All() { return Exhibits(); }
