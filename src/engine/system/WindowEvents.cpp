/*
 * Takes SDL's events once per call of Handle and passes them on to the game: touches to Touch,
 * text and keys to the open InputField, and changes of the window to Program and Renderer. Mouse
 * and fingers share one table, which gives each a small number for as long as it is down. Places
 * are turned from window units, counted from the top, into screen pixels, counted from the bottom.
 * After the events, the pointer's shape and the window's place are brought up to date.
 */
#include "engine/system/WindowEvents.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/system/Program.h"
#include "engine/system/WindowPlace.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Touch.h"

namespace WindowEvents {

namespace {

// SDL names fingers by numbers of any size; the game counts them from 0, and the pressed mouse is one of
// them. An empty place is free for the next.
std::vector<std::optional<SDL_FingerID>> fingers;
constexpr SDL_FingerID mouse = -1;

// Takes the lowest free place. If fingers 7 and 9 are down as 0 and 1 and 7 is lifted, the next
// finger becomes 0, while 9 remains 1.
int NewFinger(SDL_FingerID finger) {
    auto place = std::find(fingers.begin(), fingers.end(), std::nullopt);
    if (place == fingers.end()) place = fingers.insert(place, std::nullopt);
    *place = finger;
    return int(place - fingers.begin());
}

std::optional<int> KnownFinger(SDL_FingerID finger) {
    // An empty place equals no finger, so free places are never found here.
    const auto place = std::find(fingers.begin(), fingers.end(), finger);
    if (place == fingers.end()) return {};
    return int(place - fingers.begin());
}

// From shares of the window, counted from its upper left corner.
Vec2 OnScreen(float x, float y) {
    const Vec2 size = Screen::Size();
    return {x * size.x, (1 - y) * size.y};
}

// The middle of the pixel that the mouse points at. Windows may count in other units than pixels.
Vec2 MousePlace(Uint32 window, int x, int y) {
    // With the window gone, 1 by 1 keeps the division below from being one by zero.
    int width = 1, height = 1;
    if (SDL_Window* shown = SDL_GetWindowFromID(window)) SDL_GetWindowSize(shown, &width, &height);
    // At x = 100 in a window 800 units wide that shows 1600 pixels, this gives 100.5 / 800 * 1600
    // = 201.
    return OnScreen((float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height));
}

void Press(SDL_FingerID finger, Vec2 at) {
    // A finger that is down already isn't pressed again.
    if (!KnownFinger(finger)) Touch::Press(NewFinger(finger), at);
}

void Move(SDL_FingerID finger, Vec2 at) {
    // The mouse moves without its button too; it is no known finger then, and nothing is passed
    // on.
    if (const auto id = KnownFinger(finger)) Touch::Move(*id, at);
}

void Release(SDL_FingerID finger, Vec2 at) {
    const auto id = KnownFinger(finger);
    if (!id) return;
    // Moved first, so that the finger is let go where it was lifted and not where it was last
    // seen.
    Touch::Move(*id, at);
    Touch::Release(*id);
    // Emptied and not erased, or the numbers of the fingers behind it would shift while they are
    // down.
    fingers[std::size_t(*id)].reset();
}

void SetPaused(bool paused) {
    // A release may never arrive while the game is away. If one does come later, its finger is
    // unknown and the event is dropped.
    if (paused) fingers.clear();
    Program::SetPaused(paused);
}

void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            return SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_SHOWN:
            return SetPaused(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return Program::SetFocused(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return Program::SetFocused(false);
        case SDL_WINDOWEVENT_EXPOSED:
            return Renderer::DrawAnew();
        case SDL_WINDOWEVENT_CLOSE:
            return Program::Close();
        default:
            return;
    }
}

void HandleKey(const SDL_KeyboardEvent& event) {
    const SDL_Keycode key = event.keysym.sym;
    if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) {
        // Held down, the key counts once; its repeats end here as well and don't reach the field.
        if (!event.repeat) Program::PressBack();
        return;
    }
    const bool isEnter = key == SDLK_RETURN || key == SDLK_KP_ENTER;
    // Must be asked before the plain Enter below, or Alt+Enter would also confirm something or end
    // up in the field.
    if (key == SDLK_F11 || (isEnter && event.keysym.mod & KMOD_ALT)) {
        if (!event.repeat) WindowPlace::ToggleFullScreen();
        return;
    }
    if (key == SDLK_F1 && !event.repeat) return HelpPressed()();
    InputField* field = InputField::Current();
    // Enter belongs to the open field if there is one, and only otherwise to the program.
    if (!field && isEnter && !event.repeat) Program::PressEnter();
    if (!field) return;
    if (key == SDLK_v && (event.keysym.mod & (KMOD_CTRL | KMOD_GUI))) {
        // SDL leaves the copied text to its caller, who has to free it with SDL_free.
        const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
        return field->Write(copied.get());
    }
    using Key = InputField::Key;
    // Letters aren't among these, since they come as SDL_TEXTINPUT. Repeats do count here, so a
    // held Backspace goes on deleting.
    constexpr std::pair<SDL_Keycode, Key> keys[] = {
        {SDLK_LEFT, Key::Left},           {SDLK_RIGHT, Key::Right},   {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
        {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete}, {SDLK_RETURN, Key::Enter},
        {SDLK_KP_ENTER, Key::Enter}};
    const auto known = std::ranges::find(keys, key, &std::pair<SDL_Keycode, Key>::first);
    if (known != std::end(keys)) field->Press(known->second);
}

void HandleEvent(const SDL_Event& event) {
    // SDL_Event is a union: each of these names may be read only in the cases whose type fills it.
    const auto& button = event.button;
    const auto& motion = event.motion;
    const auto& finger = event.tfinger;
    switch (event.type) {
        case SDL_QUIT:
        case SDL_APP_TERMINATING:
            return Program::Quit();
        case SDL_WINDOWEVENT:
            return HandleWindow(event.window);
        case SDL_RENDER_TARGETS_RESET:
            return Renderer::DrawAnew();
        case SDL_APP_WILLENTERBACKGROUND:
            return SetPaused(true);
        case SDL_APP_DIDENTERFOREGROUND:
            return SetPaused(false);
        case SDL_APP_LOWMEMORY:
            return Program::TellLowMemory();
        case SDL_KEYDOWN:
            return HandleKey(event.key);
        case SDL_TEXTINPUT:
            if (InputField* field = InputField::Current()) field->Write(event.text.text);
            return;
        case SDL_TEXTEDITING:
            if (InputField* field = InputField::Current()) field->Compose(event.edit.text);
            return;
        // SDL can report a touch as a mouse event too, marked with SDL_TOUCH_MOUSEID. Without this
        // check, here and in the two cases below, one finger would press twice.
        case SDL_MOUSEBUTTONDOWN:
            if (button.button == SDL_BUTTON_LEFT && button.which != SDL_TOUCH_MOUSEID)
                Press(mouse, MousePlace(button.windowID, button.x, button.y));
            return;
        case SDL_MOUSEBUTTONUP:
            if (button.button == SDL_BUTTON_LEFT && button.which != SDL_TOUCH_MOUSEID)
                Release(mouse, MousePlace(button.windowID, button.x, button.y));
            return;
        case SDL_MOUSEMOTION:
            if (motion.which != SDL_TOUCH_MOUSEID)
                Move(mouse, MousePlace(motion.windowID, motion.x, motion.y));
            return;
        case SDL_MOUSEWHEEL:
            return Touch::Wheel(MousePlace(event.wheel.windowID, event.wheel.mouseX, event.wheel.mouseY),
                                {event.wheel.preciseX, event.wheel.preciseY});
        case SDL_FINGERDOWN:
            return Press(finger.fingerId, OnScreen(finger.x, finger.y));
        case SDL_FINGERMOTION:
            return Move(finger.fingerId, OnScreen(finger.x, finger.y));
        case SDL_FINGERUP:
            return Release(finger.fingerId, OnScreen(finger.x, finger.y));
        default:
            return;
    }
}

// A hand over whatever answers a click. It may come and go by itself, but a tenth of a second is soon enough.
void ShowPointer() {
    constexpr Uint32 pause = 100;
    static Uint32 shownAt = 0;
    static bool isHand = false;
    // The difference is unsigned, so it stays right when the tick counter starts over at 0.
    if (SDL_GetTicks() - shownAt < pause) return;
    shownAt = SDL_GetTicks();
    int x, y;
    SDL_GetMouseState(&x, &y);
    SDL_Window* window = SDL_GetMouseFocus();
    // Over none of the program's windows there is nothing to answer, and the usual arrow comes
    // back.
    const bool answers = window && Touch::Answers(MousePlace(SDL_GetWindowID(window), x, y));
    // Stores the new answer and compares it with the old one, so the cursor is set only when it
    // changes.
    if (answers == std::exchange(isHand, answers)) return;
    static SDL_Cursor* const hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    SDL_SetCursor(isHand ? hand : SDL_GetDefaultCursor());
}

}  // namespace

void BeginTyping(Vec2 where) {
    if (!Program::IsLive()) return;
    int width = 1, height = 1;
    if (SDL_Window* window = SDL_GetKeyboardFocus()) SDL_GetWindowSize(window, &width, &height);
    // The way back from screen to window: (200, 450) on a screen of 800 by 600 is a share of
    // (0.25, 0.25), and (100, 75) in a window of 400 by 300.
    const Vec2 share{where.x / Screen::Size().x, 1 - where.y / Screen::Size().y};
    const SDL_Rect place{int(share.x * float(width)), int(share.y * float(height)), 1, 1};
    // Set before typing starts, so that the system knows by then where its keyboard or list of
    // candidates belongs.
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void EndTyping() {
    if (Program::IsLive()) SDL_StopTextInput();
}

Signal<>& HelpPressed() {
    static Signal<> signal;
    return signal;
}

void Handle(int milliseconds) {
    SDL_Event event;
    // With 0 nothing is waited for. Otherwise the first event ends the wait; it has left the queue
    // by then, so it is handled here before the loop takes the others.
    if (milliseconds && SDL_WaitEventTimeout(&event, milliseconds)) HandleEvent(event);
    while (SDL_PollEvent(&event)) HandleEvent(event);
    ShowPointer();
    WindowPlace::Follow();
}

}  // namespace WindowEvents
