#pragma once
#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "engine/render/gpu/Bitmap.h"

/// Keeps what a test has drawn in the folder that the environment's PICTURES names, if any, to look at.
inline void KeepPicture(const Bitmap& picture, const std::string& name) {
  if (const char* folder = std::getenv("PICTURES"))
    EXPECT_TRUE(picture.Save(std::string(folder) + "/" + name + ".png"));
}
