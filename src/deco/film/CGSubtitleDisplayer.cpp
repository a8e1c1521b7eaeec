/*
 * Follows the film's clock frame by frame and fades its subtitles in and out on two texts. Begin
 * starts a routine that asks the parser what is due, acts only when the answer changes, and ends
 * with the film or the last block.
 */
#include "deco/film/CGSubtitleDisplayer.h"

#include "config/localization/LocalizeRichText.h"
#include "deco/film/formats/CGSubtitleParser.h"
#include "engine/data/Resources.h"
#include "engine/draw/VideoPlayer.h"
#include "engine/time/Tween.h"

namespace {

constexpr float FadeTime = 0.3f;

void Fade(const Ref<LocalizeRichText>& text, float alpha) {
    if (text) Tween::Fade(text->Owner(), alpha, FadeTime).SetEase(alpha > 0 ? Ease::InSine : Ease::OutSine);
}

// Everything is taken by value, because the routine runs on after the displayer that began it may
// be gone.
Routine Display(Ref<VideoPlayer> film, Ref<LocalizeRichText> text, Ref<LocalizeRichText> other,
                std::string subtitle) {
    CGSubtitleParser parser(subtitle);
    const SubtitleBlock* shown = &SubtitleBlock::Blank;
    while (film && film->IsPlaying()) {
        const SubtitleBlock* block = parser.GetForTime(film->Time());
        if (!block) break;
        // Blocks keep their address in the parser, so comparing pointers tells a new one, even
        // when the words are the same.
        if (block != shown) {
            shown = block;
            Fade(text, 0);
            if (block != &SubtitleBlock::Blank) {
                // From here `text` is the one being read, and the old one can fade out
                // undisturbed. A blank swaps nothing.
                std::swap(text, other);
                if (text) text->SetTerm(block->Key());
                Fade(text, 1);
            }
        }
        co_await NextFrame();
    }
    Fade(text, 0);
}

}  // namespace

CGSubtitleDisplayer::CGSubtitleDisplayer(VideoPlayer& film, LocalizeRichText& text, LocalizeRichText& text2)
    : film_(&film),
      Text_(&text),
      Text2_(&text2),
      Subtitle_(Resources::Read("CG/CGSubtitle", ResourceKind::Text).value_or("")) {}

Routine CGSubtitleDisplayer::Begin() const { return Display(film_, Text_, Text2_, Subtitle_); }
