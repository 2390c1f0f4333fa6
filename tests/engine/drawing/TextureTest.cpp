#include "engine/drawing/Texture.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/drawing/Painter.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/TextureDetail.h"
#include "engine/runtime/Error.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/AssetFixture.h"

using namespace Engine;
using namespace std::chrono_literals;

TEST(Texture, WritesRectanglesFromTheBottomLeft) {
    Texture texture(4, 3, TextureFormat::Rgb, false);
    EXPECT_EQ(texture.GetPixels()[0], Color(0, 0, 0, 1)) << "a texture without alpha is not opaque";
    const std::vector<Color> pixels{{1, 0, 0, 0.5f}, {0, 1, 0}};
    texture.SetPixels(2, 1, 2, 1, pixels);
    EXPECT_EQ(texture.GetPixels()[6], Color(1, 0, 0, 1));
    EXPECT_EQ(texture.GetPixels(3, 1, 1, 1)[0], Color(0, 1, 0));
    EXPECT_THROW(texture.SetPixels(3, 1, 2, 1, pixels), OutOfRangeError);
    EXPECT_THROW(texture.SetPixels(0, 0, 2, 2, pixels), ArgumentError);
}

TEST(Texture, LoadsInPlaceAndRejectsBadData) {
    Picture picture(5, 6);
    std::fill(picture.pixels.begin(), picture.pixels.end(), 255);
    Texture texture(1, 1, TextureFormat::Rgb, false);
    EXPECT_FALSE(texture.Load({}));
    EXPECT_EQ(texture.Width(), 1);
    const auto png = EncodePng(picture);
    EXPECT_TRUE(texture.Load(png));
    EXPECT_EQ(texture.Width(), 5);
    EXPECT_EQ(texture.Height(), 6);
    EXPECT_FALSE(texture.Load(std::span(png).first(30)));
    EXPECT_EQ(texture.GetPixels(4, 5, 1, 1)[0], Color::White);
}

TEST(Texture, ReadsRenderTargets) {
    GraphicsDevice device(8, 8);
    const auto target = std::make_shared<RenderTarget>(8, 8);
    device.SetTarget(*target);
    device.ClearColour(0, 0, 1, 1);
    Texture copy(4, 4, TextureFormat::Rgb, false);
    copy.ReadTarget(*target, 6, 0, 8, 8, 1, 1);  // only two columns and three rows overlap
    EXPECT_EQ(copy.GetPixels()[0], Color::Black);
    EXPECT_EQ(copy.GetPixels(1, 1, 1, 1)[0], Color(0, 0, 1));
    EXPECT_EQ(copy.GetPixels(3, 3, 1, 1)[0], Color::Black);
}

/// Draws the texture in the screen's lower left corner, and returns how red one of the rows is.
uint8_t RedShown(GraphicsDevice& device, Painter& painter, const std::shared_ptr<Texture>& texture, int row) {
    PaintList list;
    list.Clear();
    list.AddTexture(texture, {0, 0, float(texture->Width()), float(texture->Height())}, Color::White);
    painter.Begin(device.Screen());
    painter.Draw(list);
    painter.End();
    return device.Screen().Read().At(4, row)[0];
}

TEST(Texture, ShowsAReplacementOfTheSameSize) {
    GraphicsDevice device(8, 8);
    Painter painter(device);
    const int side = 600;  // too large for the PaintAtlas
    const auto texture = std::make_shared<Texture>(side, side, TextureFormat::Rgb, false);
    const auto shown = [&] { return RedShown(device, painter, texture, 4); };
    EXPECT_EQ(shown(), 0);
    Picture white(side, side);
    std::fill(white.pixels.begin(), white.pixels.end(), 255);
    EXPECT_TRUE(texture->Load(EncodePng(white)));
    EXPECT_EQ(shown(), 255);

    texture->SetPixels(std::vector<Color>(size_t(side) * side, Color::Black));
    texture->SetAnisoLevel(4);
    shown();
    texture->Apply();
    EXPECT_EQ(shown(), 0) << "changing a setting lost the new pixels";
}

TEST(Texture, ShowsTheUsedRowsOnEachDevice) {
    const int side = 600;  // too large for the PaintAtlas
    const auto texture = std::make_shared<Texture>(side, side, TextureFormat::Rgba, false);
    const auto use = [&](int first, int end) {
        const std::vector<Color> white(size_t(side) * size_t(end - first), Color::White);
        texture->SetPixels(0, first, side, end - first, white);
        texture->SetUsedRows(end);
        texture->Apply();
    };
    use(0, 100);
    for (int i = 0; i < 2; i++) {
        GraphicsDevice device(side, side);
        Painter painter(device);
        EXPECT_EQ(RedShown(device, painter, texture, 50), 255);
        use(100, 200);
        EXPECT_EQ(RedShown(device, painter, texture, 150), 255);
    }
}

TEST(Texture, ShowsEachPartThatHasChanged) {
    const int side = 600;  // too large for the PaintAtlas
    GraphicsDevice device(side, side);
    Painter painter(device);
    const auto texture = std::make_shared<Texture>(side, side, TextureFormat::Rgb, false);
    const auto shown = [&](int row) { return RedShown(device, painter, texture, row); };
    EXPECT_EQ(shown(0), 0);
    const std::vector<Color> white(100, Color::White);
    for (const int bottom : {20, 30, 500}) texture->SetPixels(0, bottom, 10, 10, white);
    texture->Apply();
    for (const int row : {20, 39, 500, 509}) EXPECT_EQ(shown(row), 255) << row;
    for (const int row : {19, 40, 499, 510}) EXPECT_EQ(shown(row), 0) << row;
}

TEST(Sprite, ReturnsItsCornersFromTheTopLeft) {
    const auto texture = std::make_shared<Texture>(100, 50);
    const Sprite sprite(texture, {10, 0, 40, 25});
    const auto corners = sprite.TextureCoordinates();
    EXPECT_EQ(corners[0], Vector2(0.1f, 0.5f));
    EXPECT_EQ(corners[1], Vector2(0.5f, 0.5f));
    EXPECT_EQ(corners[2], Vector2(0.1f, 0));
    EXPECT_EQ(corners[3], Vector2(0.5f, 0));
    EXPECT_THROW(Sprite(texture, {70, 0, 40, 25}), ArgumentError);
}

using TextureFile = AssetTest;

TEST_F(TextureFile, DroppedPixelsAreReadAgainWhenNeeded) {
    Picture picture(64, 64);
    std::fill(picture.pixels.begin(), picture.pixels.end(), 255);
    WritePictureFile(folder + "/Steel.png", picture);
    GraphicsDevice device(8, 8);
    const AssetRef<Texture> steel = Assets::Load<Texture>("Steel");
    steel->SetRepeats(true);
    steel->Bind(device, 0);
    EXPECT_FALSE(steel->HasPixels()) << "the memory was not freed";
    EXPECT_EQ(steel->GetPixels(63, 63, 1, 1)[0], Color::White);

    steel->DropPixels();
    steel->FetchPixels();
    EXPECT_EQ(steel->GetPixels(63, 63, 1, 1)[0], Color::White);

    const std::vector<Color> black{Color::Black};
    steel->SetPixels(0, 0, 1, 1, black);
    steel->Apply();
    steel->Bind(device, 0);
    EXPECT_EQ(steel->GetPixels(0, 0, 1, 1)[0], Color::Black) << "the pixels were read from the file";
    EXPECT_EQ(steel->GetPixels(1, 0, 1, 1)[0], Color::White);
    steel->DropPixels();
    EXPECT_TRUE(steel->HasPixels()) << "pixels that are not in the file were dropped";
}

TEST_F(TextureFile, MipLevelsCanBeCreatedOnAWorkerThread) {
    Picture white(600, 600);  // too large for the PaintAtlas
    std::fill(white.pixels.begin(), white.pixels.end(), 255);
    WritePictureFile(folder + "/White.png", white);
    GraphicsDevice device(8, 8);
    Painter painter(device);
    const AssetRef<Texture> texture = Assets::Load<Texture>("White");
    texture->FetchMips();
    EXPECT_EQ(RedShown(device, painter, texture.Shared(), 4), 255);
    EXPECT_FALSE(texture->HasPixels()) << "the file was read again";
}

TEST_F(TextureFile, OnlyTheVisibleMipLevelsAreCopied) {
    WritePictureFile(folder + "/Gun.png", Picture(1024, 1024));
    GraphicsDevice device(8, 8);
    const AssetRef<Texture> gun = Assets::Load<Texture>("Gun");
    gun->SetRepeats(true);
    gun->Bind(device, 0, TextureDetail::MissingMipsWhileUnseen(*gun));
    EXPECT_EQ(gun->MissingMips(), 2);

    TextureDetail detail(50ms);
    const auto passes = [&](bool isNear, int missing) {
        const auto end = std::chrono::steady_clock::now() + 30s;
        while (gun->MissingMips() != missing && std::chrono::steady_clock::now() < end) {
            if (isNear) detail.MarkSeen(gun.Shared(), 0);
            detail.Update(device);
            std::this_thread::sleep_for(1ms);
        }
        return gun->MissingMips() == missing;
    };
    EXPECT_TRUE(passes(true, 0)) << "the large mip levels were not loaded";
    // Replacing the copy takes several frames; until then, the current one is shown.
    const auto mips = Texture::ReadMips(gun->File(), 1);
    gun->ReplaceCopy(device, mips, 1);
    EXPECT_EQ(gun->MissingMips(), 0);
    for (int frame = 1; frame < 3; frame++) gun->ReplaceCopy(device, mips, 1);
    EXPECT_EQ(gun->MissingMips(), 1);
    EXPECT_TRUE(passes(false, 2)) << "unneeded mip levels were not freed";

    // While it is busy, even unchanged menus are redrawn in each frame.
    std::filesystem::remove(folder + "/Gun.png");
    detail.MarkSeen(gun.Shared(), 0);
    detail.Update(device);
    EXPECT_TRUE(detail.IsBusy());
    const auto end = std::chrono::steady_clock::now() + 30s;
    while (detail.IsBusy() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(1ms);
    EXPECT_FALSE(detail.IsBusy()) << "the detail waits forever for a missing file";
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(TextureFile, TwoTexturesCanBeCopiedAtTheSameTime) {
    GraphicsDevice device(8, 8);
    std::vector<AssetRef<Texture>> textures;
    for (const char* const name : {"Gun", "Knife"}) {
        WritePictureFile(folder + "/" + name + ".png", Picture(1024, 1024));
        textures.push_back(Assets::Load<Texture>(name));
        textures.back()->Bind(device, 0);
    }
    const auto mips = Texture::ReadMips(textures[0]->File(), 1);
    for (int frame = 0; frame < 3; frame++) {
        for (const auto& texture : textures) texture->ReplaceCopy(device, mips, 1);
    }
    for (const auto& texture : textures) EXPECT_EQ(texture->MissingMips(), 1) << texture->Path();
}
