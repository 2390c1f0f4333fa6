#include "engine/drawing/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Billboards.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(ParticleSystem, _playsAtStart, _isLooping, _duration, _burst, _rate, _most, _lifetime, _speed, _size,
       _angle, _spin, _spread, _radius, _gravity, _drag, _sizeOverLife, _colors, _stretch, _followsObject,
       _cells, _playsCells)

namespace {

const Material& DefaultLook() {
    static const auto& material =
        *new Material(Billboards::SoftSpot(), Shading::Unlit, Blending::Transparent);
    return material;
}

}  // namespace

// Control

void ParticleSystem::WhenCreated() {
    if (_playsAtStart) Play(false);
}

void ParticleSystem::WhenDisabled() {
    Renderer::WhenDisabled();
    _isEmitting = false;
    _particles.clear();
}

void ParticleSystem::Play(bool withChildren) {
    _isEmitting = true;
    _time = 0;
    _owed = static_cast<float>(_burst);
    Emit();
    if (!withChildren) return;
    for (const auto& system : GetObject()->FindAllInDescendants<ParticleSystem>()) {
        if (system.Get() != this) system->Play(false);
    }
}

void ParticleSystem::Stop(bool withChildren) {
    _isEmitting = false;
    if (!withChildren) return;
    for (const auto& system : GetObject()->FindAllInDescendants<ParticleSystem>()) system->Stop(false);
}

bool ParticleSystem::IsPlaying() const {
    if (_isEmitting || !_particles.empty()) return true;
    const auto systems = GetObject()->FindAllInDescendants<ParticleSystem>();
    return std::any_of(systems.begin(), systems.end(),
                       [](const auto& system) { return system->_isEmitting || !system->_particles.empty(); });
}

// Flight

void ParticleSystem::EachFrame() {
    if (!_isEmitting && _particles.empty()) return;
    const float seconds = Clock::FrameTime();
    Move(seconds);
    if (!_isEmitting) return;
    _time += seconds;
    _owed += _rate * seconds;
    if (_time >= _duration) {
        if (_isLooping) {
            _time = std::fmod(_time, std::max(_duration, 0.001f));
            _owed += static_cast<float>(_burst);
        } else {
            _isEmitting = false;
        }
    }
    Emit();
}

void ParticleSystem::Emit() {
    const auto transform = GetTransform();
    for (; _owed >= 1; _owed--) {
        if (static_cast<int>(_particles.size()) >= _most) continue;
        Particle particle;
        // Distribute evenly over a spherical cap.
        const float height = _random.Float(std::cos(std::min(_spread, 180.0f) * DegreesToRadians), 1);
        const float turn = _random.Float(0, 360 * DegreesToRadians);
        const float side = std::sqrt(std::max(0.0f, 1 - height * height));
        const Vector3 direction{std::cos(turn) * side, std::sin(turn) * side, height};
        particle.velocity = direction * Between(_speed);
        if (_radius > 0) {
            const Vector3 spot{_random.Float(-1, 1), _random.Float(-1, 1), _random.Float(-1, 1)};
            particle.position = spot.ClampLength(1) * _radius;
        }
        if (!_followsObject) {
            particle.position = transform->PointToWorld(particle.position);
            particle.velocity = transform->DirectionToWorld(particle.velocity);
        }
        particle.lifetime = std::max(0.01f, Between(_lifetime));
        particle.size = Between(_size);
        particle.angle = Between(_angle);
        particle.spin = Between(_spin);
        particle.cell = _random.Int(0, std::max(1, static_cast<int>(_cells.x * _cells.y)));
        _particles.push_back(particle);
    }
}

void ParticleSystem::Move(float seconds) {
    Vector3 fall{0, -_gravity * seconds, 0};
    if (_followsObject) fall = GetTransform()->DirectionToLocal(fall);
    const float kept = std::max(0.0f, 1 - _drag * seconds);
    for (Particle& particle : _particles) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + fall) * kept;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

// Look

Color ParticleSystem::ColorAt(float part) const {
    if (_colors.empty()) return Color::White;
    const float place = Clamp01(part) * static_cast<float>(_colors.size() - 1);
    const auto first = static_cast<size_t>(place);
    const size_t next = std::min(first + 1, _colors.size() - 1);
    return Color::Lerp(_colors[first], _colors[next], place - static_cast<float>(first));
}

void ParticleSystem::BuildMesh() {
    const SceneView& view = GetWorld().System<DrawingSystem>().MainView();
    const Vector3 forward = view.rotation * Vector3::Forward;
    const auto transform = GetTransform();
    const int columns = std::max(1, static_cast<int>(_cells.x)),
              rows = std::max(1, static_cast<int>(_cells.y));
    Billboards billboards;
    for (const Particle& particle : _particles) {
        const float part = particle.age / particle.lifetime;
        const float reach = particle.size * _sizeOverLife.Evaluate(part) / 2;
        Vector3 at = particle.position, velocity = particle.velocity;
        if (_followsObject) {
            at = transform->PointToWorld(at);
            velocity = transform->DirectionToWorld(velocity);
        }
        Vector3 right =
            view.rotation * (Quaternion::AngleAxis(particle.angle, Vector3::Forward) * Vector3::Right);
        Vector3 up = Vector3::Cross(forward, right);
        right *= reach;
        up *= reach;
        if (_stretch > 0) {
            const Vector3 way = Vector3::ProjectOnPlane(velocity, forward);
            up = way * (_stretch / 2);
            right = Vector3::Cross(up.Normalized(), forward) * reach;
        }
        const int cell = _playsCells ? std::min(columns * rows - 1,
                                                static_cast<int>(part * static_cast<float>(columns * rows)))
                                     : particle.cell;
        const float width = 1 / static_cast<float>(columns), height = 1 / static_cast<float>(rows);
        billboards.Add(at, right, up, ColorAt(part),
                       {static_cast<float>(cell % columns) * width,
                        1 - static_cast<float>(cell / columns + 1) * height, width, height});
    }
    if (!_mesh) _mesh = MakeAsset<Mesh>();
    billboards.WriteTo(*_mesh);
}

Bounds ParticleSystem::GetBounds() const {
    return _mesh && !_particles.empty() ? _mesh->GetBounds() : Bounds{GetTransform()->Position(), {}};
}

void ParticleSystem::Collect(std::vector<DrawItem>& items, const Material* material) {
    if (_particles.empty()) return;
    BuildMesh();
    DrawItem item;
    item.mesh = _mesh.Get();
    item.material = material ? material : GetMaterial() ? GetMaterial().Get() : &DefaultLook();
    item.bounds = _mesh->GetBounds();
    item.layer = GetObject()->Layer();
    item.castsShadow = false;
    items.push_back(item);
}

}  // namespace Engine
