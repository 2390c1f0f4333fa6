// What nearly every test includes; see cmake/Precompile.cmake.
#pragma once

#define GTEST_HAS_PTHREAD 1  // as CMake sets it for all targets that link GTest

#include <gtest/gtest.h>

#include "engine/Precompiled.h"
