#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/drawing/Grader.h"
#include "engine/drawing/Pose.h"
#include "engine/drawing/SceneView.h"
#include "engine/drawing/ShadowMap.h"
#include "engine/drawing/TextureDetail.h"

namespace Engine {

/// Draws meshes as seen by cameras:
///
///     renderer.BeginFrame(items, lighting, mainView);
///     for (const SceneView& view : views) renderer.Draw(target, view);   // later ones over earlier ones
class SceneRenderer {
  public:
    explicit SceneRenderer(GraphicsDevice& device);

    /// Sets the content of the frame, and draws its shadows where the main view needs them. The items are
    /// referenced until the next frame.
    void BeginFrame(std::span<const DrawItem> items, const Lighting& lighting, const SceneView& mainView);
    void Draw(const RenderTarget& target, const SceneView& view);

    // Drivers upload meshes and textures, and finish compiling programs, when these are first used for
    // drawing. The functions below trigger that beforehand and show nothing.

    void Prepare(const DrawItem& item);
    /// Prepares a material that something may get later.
    void PrepareMaterial(const Material& material);
    /// Prepares the sky, including its colour grading.
    void PrepareSky();

    struct Statistics {
        int items = 0;  // drawn by the last view
        int triangles = 0;
        int programs = 0;  // created since the start
    };
    const Statistics& GetStatistics() const { return _statistics; }
    const ShadowMap& Shadows() const { return _shadows; }

  private:
    struct Program {
        GpuProgram program;
        int poses = -1, colour = -1, gloss = -1;
    };
    struct Entry {
        uint64_t order;
        const DrawItem* item;
        const Mesh::Cell* cell;  // null: the whole item
    };
    /// Whether a source of light is visible: queried in one frame, known in a later one.
    struct Glare {
        GpuHandle query;
        bool isAsked = false;
        float strength = 0;
    };
    /// The viewpoint of the view that is being drawn.
    struct Viewpoint {
        Vector3 position;
        Quaternion rotation;
        ViewPlanes planes;
        float pixelSlope = 0;  // the size of a pixel, divided by its distance
    };
    struct ViewConstants;

    void PrepareMaterial(const Material& material, bool isSkinned);
    Program& ProgramFor(const DrawItem& item, const Material& material);
    void SetViewConstants(const SceneView& view, const ColourMatrix& grade = {});
    void ChooseEntries(const SceneView& view);
    void AddEntry(std::vector<Entry>& list, const DrawItem& item, const Mesh::Cell* cell,
                  const Bounds& bounds) const;
    void DrawEntries(std::vector<Entry>& entries);
    void DrawEntry(const Entry& entry, float strength);
    int MissingMips(const DrawItem& item) const;
    void DrawSky();
    float StrengthOf(const DrawItem& item);
    const RenderTarget& ChooseTarget(const RenderTarget& target, const SceneView& view, bool isGraded);

    GraphicsDevice& _device;
    ShadowMap _shadows;
    TextureDetail _detail;
    std::map<unsigned, Program> _programs;  // by the features that a surface needs
    GpuProgram _skyPrograms[2];             // the second one applies colour grading
    Grader _grader;
    GpuHandle _viewBuffer, _emptyVertexArray;
    RenderTarget _multisampled, _resolved;  // intermediate targets for views with anti-aliasing
    unsigned _multisampledFor = ~0u;        // the framebuffer whose image _multisampled holds
    Texture _white{2, 2};    // repeats and has mip levels like most others, so drivers treat it the same
    bool _isGraded = false;  // surfaces apply colour grading while they are drawn
    Viewpoint _viewpoint;
    std::map<uint64_t, Glare> _glares;
    AssetRef<Mesh> _probe, _skinnedProbe;
    Material _probeMaterial{nullptr, Shading::Unlit};

    std::span<const DrawItem> _items;
    Lighting _lighting;
    std::vector<Entry> _opaque, _transparent, _commands;
    Statistics _statistics;
};

}  // namespace Engine
