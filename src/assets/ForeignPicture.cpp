/*
 * Hands the bytes to Texture::Decode together with the pixel limit.
 */
#include "assets/ForeignPicture.h"

#include "engine/draw/Texture.h"

std::shared_ptr<Texture> ForeignPicture::Decode(const std::string& file) {
    return Texture::Decode(file, mostPixels);
}
