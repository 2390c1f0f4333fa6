// What nearly every test includes; see cmake/Precompile.cmake.
#pragma once

#include <gtest/gtest.h>

#include "engine/Precompiled.h"
