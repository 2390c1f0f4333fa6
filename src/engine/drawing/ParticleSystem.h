#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/math/Curve.h"
#include "engine/math/Random.h"

namespace Engine {

/// Emits small images that fly, grow and fade: sparks, dust, flashes, explosions. They are emitted along the
/// object's z axis. If a setting is a range, each particle gets a random value from it.
class ParticleSystem : public Renderer {
    REFLECTED(ParticleSystem, Renderer)

  public:
    /// Starts from the beginning; existing particles fly on. `withChildren` includes the systems below this
    /// one.
    void Play(bool withChildren = true);
    /// Ends only the emission; existing particles fly on.
    void Stop(bool withChildren = true);
    /// Returns true until the last particle is gone, here and in the systems below.
    bool IsPlaying() const;

    int ParticleCount() const { return static_cast<int>(_particles.size()); }

    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  protected:
    void WhenCreated() override;
    void WhenDisabled() override;
    void EachFrame() override;

  private:
    struct Particle {
        Vector3 position, velocity;
        float age = 0, lifetime = 1, size = 1;
        float angle = 0, spin = 0;  // in degrees, in degrees per second
        int cell = 0;
    };

    void Emit();
    void Move(float seconds);
    void BuildMesh();
    Color ColorAt(float part) const;
    float Between(const Vector2& range) { return _random.Float(range.x, range.y); }

    // Emission
    bool _playsAtStart = false;
    bool _isLooping = false;
    float _duration = 1;  // seconds of emission
    int _burst = 10;      // at once, at the start of each duration
    float _rate = 0;      // per second, in addition to the bursts
    int _most = 100;      // at the same time

    // Initial values
    Vector2 _lifetime{0.5f, 0.5f};  // seconds
    Vector2 _speed{1, 1};           // metres per second
    Vector2 _size{0.1f, 0.1f};      // metres
    Vector2 _angle;                 // degrees in the image plane
    Vector2 _spin;                  // degrees per second
    float _spread = 20;             // degrees to each side of the z axis; 180 means every direction
    float _radius = 0;              // of the sphere in which they start

    // During their life
    float _gravity = 0;  // metres per second squared, downwards
    float _drag = 0;     // rate at which the speed decays, per second; may be above 1
    Curve _sizeOverLife = Curve::Constant(1);
    std::vector<Color> _colors;   // evenly spaced over a particle's life; white if empty
    float _stretch = 0;           // length of a particle in seconds of its flight; 0: not stretched
    bool _followsObject = false;  // particles move with the object, like a muzzle flash with its gun
    Vector2 _cells{1, 1};         // columns and rows of the texture; each particle shows one cell at a time
    bool _playsCells = false;     // each particle shows all cells during its life

    std::vector<Particle> _particles;
    bool _isEmitting = false;
    float _time = 0, _owed = 0;
    Random _random;
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine
