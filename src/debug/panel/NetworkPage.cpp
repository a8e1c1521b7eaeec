// Asks servers and services, one question after the other, and does what no button of the game leads to. The
// questions lie in the folder `network`, by their themes.

#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include "debug/panel/DebugPanel.h"
#include "debug/panel/network/Questions.h"

namespace {

// The last one can always be seen.
void DrawAnswers() {
    ImGui::BeginChild("Answers", {0, ImGui::GetFontSize() * 12}, true);
    for (const std::string& answer : Questions::Answers()) ImGui::TextWrapped("%s", answer.c_str());
    static std::size_t shown = 0;
    if (shown != Questions::Answers().size()) ImGui::SetScrollHereY(1);
    shown = Questions::Answers().size();
    ImGui::EndChild();
}

void Draw(const Questions& theme) {
    if (!ImGui::CollapsingHeader(std::string(theme.theme).c_str())) return;
    for (const Question& question : theme.questions)
        if (ImGui::Button(std::string(question.name).c_str(), {-1, 0}))
            DebugPanel::Do([&question] { Questions::Ask(question); });
}

const DebugPage page{"Network", [] {
                         DrawAnswers();
                         ImGui::InputText("Text", &Questions::text);
                         ImGui::BeginChild("Questions");
                         for (const Questions* theme : Questions::All()) Draw(*theme);
                         ImGui::EndChild();
                     }};

}  // namespace
