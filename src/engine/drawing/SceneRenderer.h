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

/// Draws meshes as cameras see them:
///
///     renderer.BeginFrame(items, lighting, mainView);
///     for (const SceneView& view : views) renderer.Draw(target, view);   // later ones over earlier ones
class SceneRenderer {
  public:
    explicit SceneRenderer(GraphicsDevice& device);

    /// Takes what is there in this frame, and draws its shadows where the main view needs them. The items are
    /// kept by reference until the next frame.
    void BeginFrame(std::span<const DrawItem> items, const Lighting& lighting, const SceneView& mainView);
    void Draw(const RenderTarget& target, const SceneView& view);

    // Drivers copy meshes and textures, and finish programs, when they are first drawn with. These do all of
    // it beforehand, in the very form in which it is used later, and show nothing.

    void Prepare(const DrawItem& item);
    /// For a material that something may get later on.
    void PrepareLook(const Material& material);
    /// Changes its colours, too.
    void PrepareSky();

    struct Statistics {
        int items = 0;  // drawn by the last view
        int triangles = 0;
        int programs = 0;  // made since the start
    };
    const Statistics& GetStatistics() const { return _statistics; }
    const ShadowMap& Shadows() const { return _shadows; }

  private:
    struct Program {
        GpuProgram program;
        int poses = -1, colour = -1, gloss = -1;
        unsigned view = 0;  // the last one that has set its constants
    };
    struct Entry {
        uint64_t order;
        const DrawItem* item;
        const Mesh::Cell* cell;  // none: the whole item
    };
    /// Whether a source of light is seen: asked in one frame, known in the next.
    struct Glare {
        GpuHandle query;
        bool isAsked = false;
        float strength = 0;
    };
    /// From where the view that is being drawn looks.
    struct Sight {
        Vector3 position;
        Quaternion rotation;
        ViewPlanes planes;
        float pixelSlope = 0;  // the size of a pixel by its distance
    };
    struct ViewConstants;

    void PrepareLook(const Material& material, bool isSkinned);
    Program& ProgramFor(const DrawItem& item, const Material& material);
    void SetViewConstants(const SceneView& view, const ColourMatrix& grade = {});
    void ChooseEntries(const SceneView& view);
    void AddEntry(std::vector<Entry>& list, const DrawItem& item, const Mesh::Cell* cell,
                  const Bounds& bounds) const;
    void DrawEntries(std::vector<Entry>& entries);
    void DrawEntry(const Entry& entry, float strength);
    int MissingSizes(const DrawItem& item) const;
    void DrawSky();
    float StrengthOf(const DrawItem& item);
    const RenderTarget& ChooseCanvas(const RenderTarget& target, const SceneView& view, bool isGraded);

    GraphicsDevice& _device;
    ShadowMap _shadows;
    TextureDetail _detail;
    std::map<unsigned, Program> _programs;  // by what a surface needs
    GpuProgram _skyPrograms[2];             // the second one changes colours
    Grader _grader;
    GpuHandle _viewBuffer, _emptyVertexArray;
    RenderTarget _smooth, _finished;  // where views are drawn that are not ready for their target yet
    unsigned _smoothFor = ~0u;        // the target whose picture _smooth holds
    Texture _white{2, 2};    // with a smaller size and repeated, as all others: to a driver it is the same
    bool _isGraded = false;  // surfaces change their colours while they are drawn
    Sight _sight;
    std::map<uint64_t, Glare> _glares;
    AssetRef<Mesh> _probe, _skinnedProbe;
    Material _probeMaterial{nullptr, Shading::Unlit};

    std::span<const DrawItem> _items;
    Lighting _lighting;
    std::vector<Entry> _opaque, _transparent, _commands;
    Statistics _statistics;
};

}  // namespace Engine
