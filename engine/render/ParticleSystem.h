#pragma once

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"

namespace engine
{

struct Particle
{
	Vector3 Position;
	Vector3 Velocity;
	float Rotation = 0.0f; // degrees about the line of sight
	float Spin = 0.0f;     // degrees a second
	float Size = 1.0f;     // at its start
	float Lifetime = 1.0f;
	float Remaining = 1.0f;
	// How much of its picture is gone, the thinnest parts first. Below 0 the picture stays whole.
	float Dissolved = -1.0f;
};

// Sparks, smoke, confetti: small pictures that are emitted, fly and fade. Playing is only a matter of clocks, so it
// costs nothing until somebody looks at the particles.
class ParticleSystem final : public Renderer
{
public:
	enum class EmitterShape
	{
		Cone,   // along the object's forward direction, from a disc of the radius
		Sphere, // outwards
		Box     // forward, from a box as large as the object's scale
	};
	// How the pictures stand.
	enum class Facing
	{
		Camera,
		Velocity, // drawn out along the way they fly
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

	// Both also reach the systems on everything below the object.
	void Play();
	void Stop();
	// The particles that fly live on until their end.
	void StopEmitting();
	void Clear();

	// From the start until the last particle is gone.
	bool IsPlaying() const;
	bool IsEmitting() const;
	// Seconds since the start, in the system's own speed; a looping one begins anew with each round.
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

	// Those in flight right now. Asking moves them on to this frame; they can be changed.
	std::vector<Particle>& Particles();
	// How a particle looks at its age, 0 at birth to 1 at its end.
	float SizeAt(const Particle& inParticle) const;
	Color ColorAt(const Particle& inParticle) const;
	Facing ParticleFacing() const { return m_Facing; }
	float Stretch() const { return m_Stretch; }
	// The height in the world at which pictures that are eaten away are gone, so that no ground cuts them straight.
	float FloorHeight() const { return m_FloorHeight; }
	void SetFloorHeight(float inHeight) { m_FloorHeight = inHeight; }
	static constexpr float NO_FLOOR = -1e4f;

	static void Describe(TypeDescription& outType);

private:
	void PlayOwn();
	void StopOwn(bool inWithParticles);
	// Seconds of the system's own time since the start.
	double Elapsed() const;
	void Simulate(float inSeconds);
	void Emit(int inCount, float inAge);

	// As a file sets them; pairs are the least and the most.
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
	float m_EndSize = 1.0f; // as a share of the start size
	float m_Gravity = 0.0f; // as a share of the world's
	float m_Drag = 0.0f;    // share of the speed lost each second
	Facing m_Facing = Facing::Camera;
	float m_Stretch = 0.1f; // seconds of flight that a drawn-out picture covers

	// While playing.
	float m_FloorHeight = NO_FLOOR;
	bool m_IsStarted = false;
	double m_ClockStart = 0.0; // game time at which the own clock stood at m_ClockElapsed
	double m_ClockElapsed = 0.0;
	double m_EmissionEnd = -1.0; // own time; below 0 while nobody has stopped it
	double m_SimulatedTo = 0.0;  // own time
	float m_EmissionLeft = 0.0f;
	Vector3 m_LastPosition;
	std::vector<Particle> m_Particles;
	RandomSource m_Random{1};
};

} // namespace engine
