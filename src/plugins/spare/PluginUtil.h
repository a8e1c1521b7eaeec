#pragma once

#include <string>
#include <vector>

// Texts and numbers as services without a class of their own send them.
namespace PluginUtil {

// Between the parts of a message stands U+0002, between the fields of a record U+0001. An empty text has
// none.
std::vector<std::string> DecodeEngineMessage(const std::string& message);
std::vector<std::string> DecodeStructString(const std::string& text);
std::string EncodeStructString(const std::vector<std::string>& fields);

// A share of the way between two bounds as a whole number: 0 is the lower one, 1 the higher one.
int Float01MapToInteger(float value01, int a_include, int b_include);

// A list with its name, one element a line.
std::string ToStringEx(const std::vector<std::string>& elements, const std::string& name);

}  // namespace PluginUtil
