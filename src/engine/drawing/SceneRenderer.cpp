#include "engine/drawing/SceneRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/drawing/Billboards.h"
#include "engine/drawing/Clouds.h"
#include "engine/drawing/SceneShaders.h"
#include "engine/system/Quality.h"

namespace Engine {

namespace {

enum Unit : int { PictureUnit, ShadowUnit };

Vector4 Linear(const Color& colour, float w = 0, float strength = 1) {
    return {colour.r * colour.r * strength, colour.g * colour.g * strength, colour.b * colour.b * strength,
            w};
}

BlendMode ModeOf(const Material& material) {
    switch (material.GetBlending()) {
        case Blending::Transparent:
            return BlendMode::Alpha;
        case Blending::Additive:
            return BlendMode::Additive;
        case Blending::Multiply:
            return BlendMode::Multiply;
        default:
            return material.GetShading() == Shading::Rim ? BlendMode::Alpha : BlendMode::None;
    }
}

/// About half of the triangles in a view of a level with players.
constexpr int HalfOfView = 16000;

bool IsOpaque(const Material& material) {
    return ModeOf(material) == BlendMode::None;
}

/// Whether the item is a level. It needs its textures in full detail: some part of it is always close.
bool IsLevel(const DrawItem& item) {
    return !item.mesh->Cells().empty();
}

}  // namespace

void SetPoses(int uniform, const DrawItem& item) {
    thread_local std::vector<PoseRows> rows;
    rows.clear();
    if (item.bones.empty()) {
        rows.push_back(ToRows(item.matrix));
    } else {
        for (const Matrix4& bone : item.bones.first(std::min<size_t>(item.bones.size(), MaxBones))) {
            rows.push_back(ToRows(bone));
        }
    }
    glUniform4fv(uniform, static_cast<GLsizei>(rows.size() * 3), rows[0].data());
}

struct SceneRenderer::ViewConstants {
    Matrix4 worldToClip, worldToShadow, clipToWorld;
    Vector4 eye, toSun, sunColour, skyLight, groundLight, zenith, horizon, ground, fog;
    ColourMatrix grade;
};

SceneRenderer::SceneRenderer(GraphicsDevice& device)
    : _device(device),
      _shadows(device),
      _grader(device),
      _viewBuffer(GpuHandle::Kind::Buffer),
      _emptyVertexArray(GpuHandle::Kind::VertexArray) {
    _white.SetPixels(0, 0, 2, 2, std::array{Color::White, Color::White, Color::White, Color::White});
    _white.SetRepeats(true);
    Billboards square;
    square.Add({}, {0.5f, 0, 0}, {0, 0.5f, 0}, Color::White);
    _probe = MakeAsset<Mesh>();
    square.WriteTo(*_probe);
    _skinnedProbe = _probe->Copy();
    _skinnedProbe->SetBoneWeights({_probe->Vertices().size(), {{0, 0}, {255, 0}}});
    glBindBuffer(GL_UNIFORM_BUFFER, _viewBuffer.Id());
    glBufferData(GL_UNIFORM_BUFFER, sizeof(ViewConstants), nullptr, GL_DYNAMIC_DRAW);
    const std::string view = SceneShaders::View;
    for (const bool isGraded : {false, true}) {
        std::vector<std::string> defines;
        if (isGraded) defines.emplace_back("GRADED");
        GpuProgram& program = _skyPrograms[isGraded];
        program = GpuProgram((view + SceneShaders::SkyVertex).c_str(),
                             (view + SceneShaders::Grading + SceneShaders::SkyFragment).c_str(), defines);
        glUniformBlockBinding(program.Id(), glGetUniformBlockIndex(program.Id(), "View"), 0);
        _device.Use(program);
        glUniform1i(program.Uniform("clouds"), PictureUnit);
    }
}

void SceneRenderer::BeginFrame(std::span<const DrawItem> items, const Lighting& lighting,
                               const SceneView& mainView) {
    _items = items;
    _lighting = lighting;
    _detail.Update(_device);
    if (lighting.shadowStrength > 0) {
        _shadows.Update(items, lighting, mainView.position, ViewPlanesOf(mainView.WorldToClip()),
                        mainView.layers);
    }
}

const RenderTarget& SceneRenderer::ChooseTarget(const RenderTarget& target, const SceneView& view,
                                                bool isGraded) {
    const auto fit = [&](RenderTarget& own, auto&& make) {
        if (own.Width() != target.Width() || own.Height() != target.Height()) own = make();
    };
    // A view over an anti-aliased image is drawn into that image, unless its colours have already been
    // graded.
    const bool isMultisampled =
        _device.Samples() > 1 && (view.drawsSky || _multisampledFor == target.Framebuffer());
    _multisampledFor = isMultisampled && !isGraded ? target.Framebuffer() : ~0u;
    if (!isMultisampled) return target;
    fit(_resolved, [&] { return RenderTarget(target.Width(), target.Height()); });
    fit(_multisampled,
        [&] { return RenderTarget::WithSamples(target.Width(), target.Height(), _device.Samples()); });
    return _multisampled;
}

void SceneRenderer::Draw(const RenderTarget& target, const SceneView& view) {
    const GradingTables& grading = view.grading;
    const bool isGraded = view.drawsSky && (grading.blendTable || (grading.table && grading.blend < 1));
    const RenderTarget& sceneTarget = ChooseTarget(target, view, isGraded);
    _isGraded = isGraded && &sceneTarget == &target;
    SetViewConstants(view, _isGraded ? _grader.MatrixFor(grading) : ColourMatrix());
    _viewpoint = {
        view.position, view.rotation, ViewPlanesOf(view.WorldToClip()),
        std::tan(view.fieldOfView / 2 * DegreesToRadians) * 2 / float(std::max(1, target.Height()))};
    ChooseEntries(view);
    _statistics.items = _statistics.triangles = 0;

    _device.SetTarget(sceneTarget);
    _device.ClearScissor();
    _device.ClearDepth();
    DrawEntries(_opaque);
    if (view.drawsSky) DrawSky();
    DrawEntries(_commands);
    DrawEntries(_transparent);
    if (&sceneTarget == &target) return;
    _multisampled.CopyTo(_resolved);
    _grader.Copy(_resolved, target, isGraded ? &grading : nullptr);
}

void SceneRenderer::ChooseEntries(const SceneView& view) {
    _opaque.clear();
    _transparent.clear();
    _commands.clear();
    const auto add = [this](const DrawItem& item, std::vector<Entry>& list) {
        // Leave out effects: they are over before larger mip levels of their textures could be read.
        if (IsOpaque(*item.material) && (IsLevel(item) || item.bounds.IsInView(_viewpoint.planes)))
            _detail.MarkSeen(item.material->MainTexture().Shared(), MissingMips(item));
        if (item.mesh->Cells().empty()) return AddEntry(list, item, nullptr, item.bounds);
        for (const Mesh::Cell& cell : item.mesh->Cells()) {
            if (!item.Shows(cell)) continue;
            AddEntry(list, item, &cell, cell.bounds.TransformedBy(item.matrix));
        }
    };
    for (const DrawItem& item : _items) {
        if (view.layers & Layers::Of(item.layer))
            add(item, IsOpaque(*item.material) ? _opaque : _transparent);
    }
    for (const DrawItem& item : view.commands) add(item, _commands);
}

/// Returns how many of the largest mip levels of the item's texture are not needed, because the quality
/// setting leaves them out or because they are too fine to be seen from here.
int SceneRenderer::MissingMips(const DrawItem& item) const {
    const int limit = Quality::Current().textureLimit;
    if (IsLevel(item) || !item.material->MainTexture()) return limit;
    const float distance =
        Vector3::Distance(item.bounds.center, _viewpoint.position) - item.bounds.extents.Length();
    const float pixel = distance * _viewpoint.pixelSlope;
    const float texel = item.mesh->TextureSize() / float(item.material->MainTexture()->Width());
    return pixel > texel && texel > 0 ? std::max(limit, static_cast<int>(std::log2(pixel / texel))) : limit;
}

void SceneRenderer::AddEntry(std::vector<Entry>& list, const DrawItem& item, const Mesh::Cell* cell,
                             const Bounds& bounds) const {
    if (!bounds.IsInView(_viewpoint.planes)) return;
    const Vector3 way = bounds.center - _viewpoint.position;
    float depth = std::max(0.0f, Vector3::Dot(way, _viewpoint.rotation * Vector3::Forward));
    // Draw opaque items from front to back, because they hide others, and transparent ones from back to
    // front. At similar distances, items with the same material are drawn together.
    uint64_t distance = 0;
    if (IsOpaque(*item.material)) {
        distance = static_cast<uint64_t>(std::log2(1 + depth) * 2);
    } else {
        depth += bounds.extents.Length();  // marks all over a level must be drawn before what flies in it
        distance = static_cast<uint64_t>(std::max(0.0f, 1e6f - depth * 100));
    }
    const uint64_t look = reinterpret_cast<uintptr_t>(item.material) >> 4 & 0xffffffff;
    list.push_back({distance << 32 | look, &item, cell});
}

void SceneRenderer::SetViewConstants(const SceneView& view, const ColourMatrix& grade) {
    const Lighting& s = _lighting;
    ViewConstants constants;
    constants.worldToClip = view.WorldToClip();
    constants.clipToWorld = constants.worldToClip.Inverse();
    constants.worldToShadow = _shadows.WorldToMap();
    const Vector3 toSun = -s.sunDirection.Normalized();
    constants.eye = {view.position.x, view.position.y, view.position.z, 1};
    constants.toSun = {toSun.x, toSun.y, toSun.z, 0};
    constants.sunColour = Linear(s.sunColor, s.shadowStrength, s.sunStrength);
    constants.skyLight = Linear(s.skyLight);
    constants.groundLight = Linear(s.groundLight, _shadows.PixelSize() * 1.5f);
    constants.zenith = Linear(s.zenith, Clamp01(s.horizon.g * 5 - 2));  // clouds are invisible in the dark
    constants.horizon = Linear(s.horizon);
    constants.ground = Linear(s.ground);
    const float density = s.fogDistance > 0 ? 1.6f / (s.fogDistance * s.fogDistance) : 0;
    constants.fog = Linear(s.fogColor, density);
    constants.grade = grade;
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _viewBuffer.Id());
    glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof constants, &constants);
}

SceneRenderer::Program& SceneRenderer::ProgramFor(const DrawItem& item, const Material& material) {
    const bool isLit = material.GetShading() == Shading::Lit &&
                       material.GetBlending() != Blending::Additive &&
                       material.GetBlending() != Blending::Multiply;
    const bool isGlossy = isLit && material.Gloss() > 0;
    const std::pair<const char*, bool> needs[] = {
        {"SKINNED", !item.bones.empty()},
        {"LIT", isLit},
        {"LIT_PER_VERTEX", isLit && !isGlossy && !material.IsDoubleSided()},
        {"RIM", material.GetShading() == Shading::Rim},
        {"UNLIT", !isLit && material.GetShading() != Shading::Rim},
        {"HOLES", material.GetBlending() == Blending::Cutout},
        {"TWO_SIDED", isLit && material.IsDoubleSided()},
        {"SHADOWS", isLit && item.receivesShadow && _lighting.shadowStrength > 0},
        {"SOFTEST", !_device.IsSoftware()},
        {"GLOSSY", isGlossy},
        {"NEEDS_EYE", isGlossy || material.GetShading() == Shading::Rim},
        {"ADDITIVE", material.GetBlending() == Blending::Additive},
        {"MULTIPLY", material.GetBlending() == Blending::Multiply},
        {"GRADED", _isGraded && material.GetBlending() != Blending::Multiply},
    };
    unsigned key = 0;
    for (const auto& [name, isNeeded] : needs) key = key << 1 | unsigned(isNeeded);
    Program& made = _programs[key];
    if (!made.program) {
        _statistics.programs++;
        std::vector<std::string> defines{"SHADOW_PIXEL " + std::to_string(1.0 / ShadowMap::Size)};
        for (const auto& [name, isNeeded] : needs) {
            if (isNeeded) defines.emplace_back(name);
        }
        const std::string head = std::string(SceneShaders::View) + SceneShaders::Light;
        made.program =
            GpuProgram((head + PoseShader + SceneShaders::SurfaceVertex).c_str(),
                       (head + SceneShaders::Grading + SceneShaders::SurfaceFragment).c_str(), defines);
        made.poses = made.program.Uniform("poses");
        made.colour = made.program.Uniform("tint");
        made.gloss = made.program.Uniform("gloss");
        glUniformBlockBinding(made.program.Id(), glGetUniformBlockIndex(made.program.Id(), "View"), 0);
        _device.Use(made.program);
        glUniform1i(made.program.Uniform("picture"), PictureUnit);
        glUniform1i(made.program.Uniform("shadows"), ShadowUnit);
    }
    return made;
}

void SceneRenderer::DrawEntries(std::vector<Entry>& entries) {
    if (entries.empty()) return;
    std::sort(entries.begin(), entries.end(),
              [](const Entry& a, const Entry& b) { return a.order < b.order; });
    _device.BindTexture(ShadowUnit, _shadows.Texture());
    for (const Entry& entry : entries) {
        const float strength = entry.item->source ? StrengthOf(*entry.item) : 1;
        const int before = _statistics.triangles;
        if (strength > 0) DrawEntry(entry, strength);
        // A software renderer collects all triangles of an image before it fills the first pixel. Flushing
        // halfway makes it fill what it has on other cores while this one submits the rest.
        const bool isHalfway = before <= HalfOfView && _statistics.triangles > HalfOfView;
        if (isHalfway && _device.IsSoftware()) glFlush();
    }
}

void SceneRenderer::DrawEntry(const Entry& entry, float strength) {
    const DrawItem& item = *entry.item;
    const Material& material = *item.material;
    Program& program = ProgramFor(item, material);
    _device.Use(program.program);
    _device.SetBlend(ModeOf(material));
    _device.SetDepth(material.ShowsThroughWalls() || item.source ? DepthMode::Off
                     : IsOpaque(material)                        ? DepthMode::TestAndWrite
                                                                 : DepthMode::Test);
    _device.SetCull(material.IsDoubleSided() ? CullMode::None : CullMode::Back);
    (material.MainTexture() ? *material.MainTexture() : _white)
        .Bind(_device, PictureUnit, Quality::Current().textureLimit);
    const Color& colour = material.GetColor();
    glUniform4f(program.colour, colour.r, colour.g, colour.b, colour.a * strength);
    if (program.gloss >= 0) glUniform1f(program.gloss, material.Gloss());
    SetPoses(program.poses, item);
    _statistics.triangles +=
        entry.cell ? item.mesh->Draw(_device, entry.cell->triangles) : item.mesh->Draw(_device, item.part);
    _statistics.items++;
}

float SceneRenderer::StrengthOf(const DrawItem& item) {
    Glare& glare = _glares[item.id];
    if (!glare.query) glare = {GpuHandle(GpuHandle::Kind::Query)};
    GLuint isKnown = GL_FALSE;
    if (glare.isAsked) glGetQueryObjectuiv(glare.query.Id(), GL_QUERY_RESULT_AVAILABLE, &isKnown);
    if (isKnown) {
        GLuint isSeen = GL_FALSE;
        glGetQueryObjectuiv(glare.query.Id(), GL_QUERY_RESULT, &isSeen);
        glare.strength = Clamp01(glare.strength + (isSeen ? 0.25f : -0.25f));
    }
    if (isKnown || !glare.isAsked) {
        // Query whether any part of a small square at the source is visible. It is drawn without colour, and
        // at least three pixels wide.
        const float pixel = Vector3::Distance(*item.source, _viewpoint.position) * _viewpoint.pixelSlope;
        const float size = std::max(0.06f, pixel * 3);
        DrawItem probe;
        probe.matrix = Matrix4::Transform(*item.source, _viewpoint.rotation, {size, size, size});
        Program& program = ProgramFor(probe, _probeMaterial);
        _device.Use(program.program);
        _device.SetDepth(DepthMode::Test);
        _device.SetCull(CullMode::None);
        _device.SetColourWrite(false);
        SetPoses(program.poses, probe);
        glBeginQuery(GL_ANY_SAMPLES_PASSED, glare.query.Id());
        _probe->Draw(_device);
        glEndQuery(GL_ANY_SAMPLES_PASSED);
        _device.SetColourWrite(true);
        glare.isAsked = true;
    }
    return glare.strength;
}

void SceneRenderer::DrawSky() {
    _device.Use(_skyPrograms[_isGraded]);
    CloudSheet()->Bind(_device, PictureUnit);
    _device.SetBlend(BlendMode::None);
    _device.SetDepth(DepthMode::Test);
    _device.SetCull(CullMode::None);
    _device.BindVertexArray(_emptyVertexArray.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void SceneRenderer::Prepare(const DrawItem& item) {
    static const std::vector<Matrix4> nothing(MaxBones, Matrix4{{}});
    DrawItem hidden = item;
    hidden.matrix = nothing[0];
    if (!item.bones.empty()) hidden.bones = nothing;
    // A single triangle takes no time, and scaled to nothing it is invisible.
    const Mesh::Cell triangle{{0, std::min<uint32_t>(3, uint32_t(item.mesh->Triangles().size()))}, 0, {}};
    SetViewConstants(SceneView());
    const RenderTarget& sceneTarget = ChooseTarget(_device.Screen(), SceneView(), false);
    const auto& texture = item.material->MainTexture();
    const int limit = Quality::Current().textureLimit;
    if (texture && IsOpaque(*item.material) && !IsLevel(item))
        texture->Bind(_device, PictureUnit, std::max(TextureDetail::MissingMipsWhileUnseen(*texture), limit));
    if (item.castsShadow) _shadows.Prepare(hidden);
    _device.SetTarget(sceneTarget);
    _device.BindTexture(ShadowUnit, _shadows.Texture());
    if (item.source) StrengthOf(item);
    for (const bool isGraded : {true, false}) {
        if (isGraded && &sceneTarget != &_device.Screen())
            continue;  // anti-aliased images are graded as a whole
        _isGraded = isGraded;
        DrawEntry({0, &hidden, &triangle}, 1);
    }
    _multisampledFor = ~0u;  // what was drawn here must not be shown
}

void SceneRenderer::PrepareMaterial(const Material& material) {
    PrepareMaterial(material, false);
    // Only bodies and outlines have bones, and bodies are not glossy.
    const bool isBody = material.GetShading() == Shading::Lit && material.GetBlending() == Blending::Opaque &&
                        material.Gloss() == 0;
    if (isBody || material.GetShading() == Shading::Rim) PrepareMaterial(material, true);
}

void SceneRenderer::PrepareMaterial(const Material& material, bool isSkinned) {
    const Matrix4 bone;
    DrawItem item;
    item.mesh = isSkinned ? _skinnedProbe.Get() : _probe.Get();
    item.material = &material;
    item.castsShadow = material.GetBlending() <= Blending::Cutout;
    if (isSkinned) item.bones = {&bone, 1};
    // Levels have shadows, even if the current scene has none.
    const Lighting shown = std::exchange(_lighting, Lighting());
    Prepare(item);
    _lighting = shown;
}

void SceneRenderer::PrepareSky() {
    SetViewConstants(SceneView());
    const RenderTarget& sceneTarget = ChooseTarget(_device.Screen(), SceneView(), false);
    const bool isMultisampled =
        &sceneTarget != &_device.Screen();  // anti-aliased images are graded as a whole
    _device.SetScissor(0, 0, 0, 0);
    if (isMultisampled) {
        const auto neutral = MakeNeutralGradingTable();
        const GradingTables tables{neutral.get(), nullptr, 0};
        _grader.Copy(RenderTarget(1, 1), _device.Screen(), &tables);
    }
    _device.SetTarget(sceneTarget);
    for (const bool isGraded : {true, false}) {
        _isGraded = isGraded && !isMultisampled;
        DrawSky();
    }
    _device.ClearScissor();
    _multisampledFor = ~0u;
}

}  // namespace Engine
