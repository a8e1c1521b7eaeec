/*
 * Puts the text through Run and writes the resulting bytes as Base64.
 */
#include "plugins/EncryptDecrypt.h"

#include "util/formats/Base64.h"

std::string EncryptDecrypt::Encrypt(std::string_view text) { return Base64::Encode(Run(true, text)); }
