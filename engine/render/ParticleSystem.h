#pragma once

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"

namespace engine
{

struct Particle
{
	Vector3 Position;
	Vector3 Velocity;
	float Rotation = 0.0f; // degrees about the view direction
	float Spin = 0.0f;     // degrees per second
	float Size = 1.0f;     // at its start
	float Lifetime = 1.0f;
	float Remaining = 1.0f;
	// Dissolve effect: how much of the texture is gone, the thinnest parts first. Negative: none.
	float Dissolved = -1.0f;
};

// Particle system for effects such as sparks, smoke and confetti. Particles are only simulated when they are read for
// rendering, so that playing costs nothing elsewhere.
class ParticleSystem final : public Renderer
{
public:
	enum class EmitterShape
	{
		Cone,   // along the object's forward direction, from a disc
		Sphere, // outwards
		Box     // forward, from a box with the object's scale
	};
	// Orientation of the particles.
	enum class Facing
	{
		Camera,
		Velocity, // stretched along their velocity
		Ground
	};
	struct Burst
	{
		float Time = 0.0f;
		int Count = 10;

		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("Time", &Burst::Time);
			outRecord.Field("Count", &Burst::Count);
		}
	};

	void HandleEnabled() override;
	void HandleDisabled() override;
	engine::Bounds Bounds() const override;

	// Play, Stop, StopEmitting and Clear also affect all particle systems below the object; Play skips inactive
	// objects.
	void Play();
	void Stop();
	// Existing particles live on until their end.
	void StopEmitting();
	void Clear();

	// True from the start until the last particle is gone.
	bool IsPlaying() const;
	bool IsEmitting() const;
	// Seconds since the start, scaled by the simulation speed. A looping system restarts at 0 in each loop.
	float PlaybackTime() const;

	float Duration() const { return m_Duration; }
	void SetDuration(float inSeconds) { m_Duration = inSeconds; }
	bool IsLooping() const { return m_IsLooping; }
	void SetLooping(bool inIsLooping) { m_IsLooping = inIsLooping; }
	bool PlaysOnActivation() const { return m_PlaysOnActivation; }
	float StartSizeMin() const { return m_StartSize.X; }
	float StartSizeMax() const { return m_StartSize.Y; }
	void SetStartSize(float inMin, float inMax) { m_StartSize = {inMin, inMax}; }
	void SetStartLifetime(float inMin, float inMax) { m_StartLifetime = {inMin, inMax}; }
	const Color& StartColor() const { return m_StartColor; }
	float EmissionRate() const { return m_EmissionRate; }
	void SetEmissionRate(float inPerSecond) { m_EmissionRate = inPerSecond; }
	void SetBursts(std::vector<Burst> inBursts) { m_Bursts = std::move(inBursts); }
	float SimulationSpeed() const { return m_SimulationSpeed; }
	void SetSimulationSpeed(float inSpeed);
	int MaxParticles() const { return m_MaxParticles; }
	bool IsInWorldSpace() const { return m_IsInWorldSpace; }

	// All live particles, which can be modified. Simulates them up to this frame.
	std::vector<Particle>& Particles();
	// Size and colour over the particle's lifetime.
	float SizeAt(const Particle& inParticle) const;
	Color ColorAt(const Particle& inParticle) const;
	Facing ParticleFacing() const { return m_Facing; }
	float Stretch() const { return m_Stretch; }
	// How much of a particle's texture is gone, as in Particle::Dissolved.
	float DissolvedAt(const Particle& inParticle) const;
	// World height at which dissolving particles are gone, so that the ground does not cut them off in a straight line.
	float FloorHeight() const { return m_FloorHeight; }
	void SetFloorHeight(float inHeight) { m_FloorHeight = inHeight; }
	static constexpr float NO_FLOOR = -1e4f;

	static void Describe(TypeDescription& outType);

private:
	void PlayOwn();
	void StopOwn(bool inWithParticles);
	// Seconds since the start, scaled by the simulation speed.
	double Elapsed() const;
	void Simulate(float inSeconds);
	void Emit(int inCount, float inAge);

	// Settings from data files. Each Vector2 is a range: minimum and maximum.
	float m_Duration = 5.0f;
	bool m_IsLooping = true;
	bool m_PlaysOnActivation = true;
	float m_SimulationSpeed = 1.0f;
	int m_MaxParticles = 200;
	bool m_IsInWorldSpace = true;
	float m_EmissionRate = 10.0f;
	std::vector<Burst> m_Bursts;
	EmitterShape m_Shape = EmitterShape::Cone;
	float m_Angle = 25.0f;
	float m_Radius = 0.1f;
	Vector2 m_StartLifetime{1.0f, 1.0f};
	Vector2 m_StartSpeed{1.0f, 1.0f};
	Vector2 m_StartSize{0.2f, 0.2f};
	Vector2 m_StartRotation{0.0f, 360.0f};
	Vector2 m_Spin;
	Color m_StartColor;
	Color m_EndColor{1.0f, 1.0f, 1.0f, 0.0f};
	float m_EndSize = 1.0f;   // relative to the start size
	float m_Gravity = 0.0f;   // relative to 9.81 m/s²
	float m_Drag = 0.0f;      // damping: speed *= 1 - drag * seconds
	bool m_Dissolves = false; // from the edges, over the whole lifetime
	Facing m_Facing = Facing::Camera;
	float m_Stretch = 0.1f; // seconds of flight that a stretched particle covers

	// Playback state.
	float m_FloorHeight = NO_FLOOR;
	bool m_IsStarted = false;
	double m_ClockStart = 0.0; // game time at which Elapsed() was m_ClockElapsed
	double m_ClockElapsed = 0.0;
	double m_EmissionEnd = -1.0; // in Elapsed() time; negative unless stopped
	double m_SimulatedTo = 0.0;  // in Elapsed() time
	float m_EmissionLeft = 0.0f;
	Vector3 m_LastPosition;
	std::vector<Particle> m_Particles;
	RandomSource m_Random{1};
};

} // namespace engine
