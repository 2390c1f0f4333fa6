#include "engine/drawing/PaintList.h"

#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "engine/drawing/PaintAtlas.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Shapes.h"
#include "engine/runtime/Text.h"

using namespace Engine;

namespace {

Matrix4 Scaled(float scale, float x = 0, float y = 0) {
    return Matrix4::Transform({x, y, 0}, Quaternion::Identity, {scale, scale, 1});
}

}  // namespace

TEST(PaintList, AllShapesShareFewDrawCalls) {
    GraphicsDevice device(1280, 720);
    Painter painter(device);
    PaintList list;
    list.Clear();
    const float scale = 720.0f / 1080;
    list.SetTransform(Scaled(scale));
    list.AddRectangle({0, 0, 1920, 1080}, {0.09f, 0.1f, 0.12f});

    const char* text = "The quick brown fox, 0123456789: AVAWA Tá ñandú – Привет Ελλάς";
    float y = 1000;
    for (const float size : {22.0f, 28.0f, 34.0f, 44.0f, 60.0f}) {
        TextStyle style;
        style.size = size;
        style.wraps = false;
        list.AddText(TextLayout(text, style, {1800, 60}), {40, y - 40}, {0.91f, 0.925f, 0.937f});
        y -= size * 1.4f + 10;
    }
    TextStyle style;
    style.size = 32;
    style.markup = true;
    style.font = Font::Find("Roboto Condensed");
    const TextLayout wrapped(
        "A <color=#E5483B>red</color> word, a <b>bold</b> one and <color=#5BC46A>green <b>bold"
        "</b></color> ones in a narrow column that wraps. x < y stays.",
        style, {360, 300});
    list.AddRoundedRectangle({30, 330, 380, 320}, 16, {0.15f, 0.17f, 0.2f});
    list.AddRoundedRectangle({30, 330, 380, 320}, 16, {0.4f, 0.45f, 0.5f}, 2);
    list.AddText(wrapped, {40, 340}, Color::White);

    list.AddRoundedRectangle({460, 400, 300, 110}, 20, {0, 0, 0, 0.8f}, 0, 24);
    list.AddRoundedRectangle({460, 400, 300, 110}, 20, {0.31f, 0.64f, 0.88f});
    style = {};
    style.size = 40;
    style.bold = true;
    style.alignment = TextAlignment::Center;
    style.anchor = TextAnchor::Middle;
    list.AddText(TextLayout("Play", style, {300, 110}), {460, 400}, Color::White);
    list.AddRoundedRectangle({800, 400, 110, 110}, 55, {0.95f, 0.75f, 0.3f}, 6);
    list.AddRoundedRectangle({940, 400, 200, 110}, 0, {0.95f, 0.75f, 0.3f}, 4);
    list.AddLine({460, 560}, {900, 640}, 4, Color::White);

    Picture check(64, 64);
    for (int row = 0; row < 64; row++) {
        for (int column = 0; column < 64; column++) {
            uint8_t* p = check.At(column, row);
            const bool edge = std::min({row, column, 63 - row, 63 - column}) < 12;
            p[0] = edge ? 230 : 60, p[1] = static_cast<uint8_t>(column * 4),
            p[2] = static_cast<uint8_t>(row * 4);
            p[3] = 255;
        }
    }
    const auto texture = std::make_shared<Texture>(check);
    const Sprite sprite(texture), sliced(texture, {0, 0, 64, 64}, {0.5f, 0.5f}, {12, 12, 12, 12});
    list.AddImage(sprite, {40, 150, 120, 120}, Color::White);
    list.AddImage(sliced, {200, 150, 300, 120}, Color::White);
    for (int i = 0; i < 4; i++) {
        const float x = 540 + static_cast<float>(i) * 150;
        list.AddPartialImage(sprite, {x, 150, 120, 120}, Color::White,
                             {FillMethod::Radial360, i, i % 2 == 0, 0.2f + 0.2f * static_cast<float>(i)});
    }
    list.AddPartialImage(sprite, {1140, 150, 120, 120}, Color::White, {FillMethod::Vertical, 0, true, 0.6f});
    list.AddPartialImage(sprite, {1290, 150, 120, 120}, Color::White,
                         {FillMethod::Horizontal, 1, true, 0.6f});

    list.SetTransform(Matrix4::Transform({1000, 330, 0}, Quaternion::Euler(0, 0, 20), {scale, scale, 1}));
    list.SetClip(Rect{900, 300, 200, 120});
    list.AddRoundedRectangle({-100, -50, 300, 110}, 20, {0.31f, 0.64f, 0.88f});
    list.AddText(TextLayout("Turned", style, {300, 110}), {-100, -50}, Color::White);

    painter.Begin(device.Screen());
    painter.Draw(list);
    painter.End();
    KeepPicture(device.Screen().Read(), "gallery.png");
    EXPECT_LE(painter.DrawCalls(), 2);
}

TEST(PaintList, AppliesTheTransformAndTheClipRectangle) {
    PaintList list;
    list.Clear();
    list.SetTransform(Scaled(2, 10, 20));
    list.AddRectangle({0, 0, 50, 30}, {1, 1, 1, 0.5f});
    ASSERT_EQ(list.Vertices().size(), 4u);
    EXPECT_EQ(list.Vertices()[0].x, 10);
    EXPECT_EQ(list.Vertices()[2].x, 110);
    EXPECT_EQ(list.Vertices()[2].y, 80);
    EXPECT_EQ(list.Vertices()[0].colour[0], 128) << "the colour was not multiplied by its alpha";

    list.SetClip(Rect{50, 0, 20, 1000});
    list.AddRectangle({0, 0, 50, 30}, Color::White);
    ASSERT_EQ(list.Vertices().size(), 8u);
    EXPECT_EQ(list.Vertices()[4].x, 50);
    EXPECT_EQ(list.Vertices()[6].x, 70);
    list.SetClip(Rect{200, 0, 20, 1000});
    list.AddRectangle({0, 0, 50, 30}, Color::White);
    EXPECT_EQ(list.Vertices().size(), 8u) << "a rectangle outside the clip rectangle was added";
}

TEST(PaintList, ThinLinesNeverDisappearBetweenPixels) {
    PaintList list;
    for (int i = 0; i < 10; i++) {
        list.Clear();
        list.SetTransform(Scaled(0.4f, 0, static_cast<float>(i) * 0.1f));
        list.AddRectangle({0, 0, 50, 1}, Color::White);
        ASSERT_EQ(list.Vertices().size(), 4u);
        EXPECT_EQ(list.Vertices()[2].y - list.Vertices()[0].y, 1);
    }
}

TEST(PaintList, IsOutdatedWhenAShownPictureChanges) {
    const auto texture = std::make_shared<Texture>(32, 32);
    PaintList list;
    list.Clear();
    list.AddImage(Sprite(texture), {0, 0, 32, 32}, Color::White);
    EXPECT_TRUE(list.IsCurrent());
    texture->Apply();
    EXPECT_FALSE(list.IsCurrent());
}

TEST(PaintAtlas, HasRoomForALongChat) {
    std::string text;
    for (char32_t letter = 0x4E00; letter < 0x4F40; letter++) AppendCharacter(text, letter);
    TextStyle style;
    style.size = 200;
    PaintList list;
    list.Clear();
    list.SetClip(Rect{0, 0, 1000, 500});
    list.AddText(TextLayout(text, style, {1000, 500}), {}, Color::White);
    PaintAtlas::Instance().ClearIfTooLarge();
    EXPECT_TRUE(list.IsCurrent()) << "the atlas dropped the letters, so each frame draws them again";
}

TEST(PaintAtlas, PutsSmallAndLargePicturesOnOnePage) {
    PaintAtlas atlas;
    std::set<const Texture*> pages;
    std::deque<Texture> pictures;
    for (int i = 0; i < 40; i++) {
        for (const int side : {12, 140}) {
            const Texture& picture = pictures.emplace_back(side, side);
            pages.insert(atlas.TexturePart(picture, {0, 0, float(side), float(side)}, 0)->page.get());
        }
    }
    EXPECT_EQ(pages.size(), 1u);
}
