// What becomes of the text in the page's field.

#include <fmt/format.h>

#include "debug/panel/network/Questions.h"
#include "network/spare/AESUtils.h"
#include "network/spare/MaskWord.h"

namespace {

// Its first word is banned from now on.
void Mask() {
    const std::string& text = Questions::text;
    MaskWord::SetWord(text.substr(0, text.find(' ')));
    Questions::Say(MaskWord::Format(text));
}

void Encipher() {
    const std::string hidden = AESUtils::AESEncrypt(Questions::text);
    Questions::Say(fmt::format("{} bytes, read back: {}", hidden.size(), AESUtils::AESDecrypt(hidden)));
}

const Question questions[] = {{"MaskWord", Mask}, {"AESEncrypt", Encipher}};
const Questions texts("Texts", questions);

}  // namespace
