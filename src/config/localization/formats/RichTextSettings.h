#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

// How much farther apart than usual the letters of one look stand in one language: letters, words and
// paragraphs in units, lines in shares of a line.
struct RichTextSettingParam {
    bool m_isLock = false;
    std::string m_name;            // "LocaleFont_Jp SDF Title"
    std::string m_materialSuffix;  // "Title"
    float m_characterSpacing = 0, m_wordSpacing = 0, m_lineSpacing = 0, m_paragraphSpacing = 0;
    FIELDS(RichTextSettingParam, m_isLock, m_name, m_materialSuffix, m_characterSpacing, m_wordSpacing,
           m_lineSpacing, m_paragraphSpacing)
};

// All looks of one language.
struct RichTextSettings {
    std::vector<RichTextSettingParam> m_list;
    FIELDS(RichTextSettings, m_list)
};
