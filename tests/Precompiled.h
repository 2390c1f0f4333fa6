// What nearly every test includes; see cmake/Precompile.cmake.
#pragma once

#define GTEST_HAS_PTHREAD 1  // as for targets that link the library

#include <gtest/gtest.h>

#include "engine/Precompiled.h"
