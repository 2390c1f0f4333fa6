#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/math/Curve.h"
#include "engine/math/Random.h"

namespace Engine {

/// Throws out small pictures that fly, grow and fade: sparks, dust, flashes, explosions. They leave along the
/// object's z axis. Settings that are ranges give each particle a value of its own between the two.
class ParticleSystem : public Renderer {
    REFLECTED(ParticleSystem, Renderer)

  public:
    /// Starts anew; particles that are still out fly on. With its children, all systems below it do the same.
    void Play(bool withChildren = true);
    /// Ends the emission only.
    void Stop(bool withChildren = true);
    /// Until the last particle is gone, here and in the systems below.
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
        float angle = 0, spin = 0;  // degrees, degrees a second
        int cell = 0;
    };

    void Emit();
    void Move(float seconds);
    void BuildMesh();
    Color ColorAt(float part) const;
    float Between(const Vector2& range) { return _random.Float(range.x, range.y); }

    // How many
    bool _playsAtStart = false;
    bool _isLooping = false;
    float _duration = 1;  // seconds of emission
    int _burst = 10;      // at once, at the start of each duration
    float _rate = 0;      // a second, besides
    int _most = 100;      // at the same time

    // How they start
    Vector2 _lifetime{0.5f, 0.5f};  // seconds
    Vector2 _speed{1, 1};           // metres a second
    Vector2 _size{0.1f, 0.1f};      // metres
    Vector2 _angle;                 // degrees in the picture's plane
    Vector2 _spin;                  // degrees a second
    float _spread = 20;             // degrees to each side of the z axis; 180 is all around
    float _radius = 0;              // of the ball in which they start

    // How they go on
    float _gravity = 0;  // metres a second, each second, downwards
    float _drag = 0;     // part of the speed that is lost in a second
    Curve _sizeOverLife = Curve::Constant(1);
    std::vector<Color> _colors;   // from the start to the end of a life, evenly; none is white
    float _stretch = 0;           // seconds of its way that a particle is long; 0 is not drawn out
    bool _followsObject = false;  // moves along with it, as a flash does with its gun
    Vector2 _cells{1, 1};         // columns and rows of the texture; each particle shows one of them
    bool _playsCells = false;     // shows all of them in its life

    std::vector<Particle> _particles;
    bool _isEmitting = false;
    float _time = 0, _owed = 0;
    Random _random;
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine
