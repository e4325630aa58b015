#include "engine/render/ParticleSystem.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<ParticleSystem> PARTICLE_SYSTEM_REGISTRATION("ParticleSystem");

constexpr float GRAVITY = 9.81f;
// If nothing has read the particles for a while, only the last two seconds are simulated.
constexpr float MAX_STEP = 0.05f;
constexpr int MAX_STEPS = 40;
constexpr double FIRST_STEP = 1e-4;

// Recursive, without allocating a list: effects start and stop all the time.
template <class Action>
void ForEachBelow(const SceneObject& inObject, bool inWithInactive, const Action& inAction)
{
	if (!inWithInactive && !inObject.IsActive())
	{
		return;
	}
	if (auto* system = inObject.GetComponent<ParticleSystem>())
	{
		inAction(*system);
	}
	for (const SceneObject* child : inObject.Children())
	{
		ForEachBelow(*child, inWithInactive, inAction);
	}
}

} // namespace

void ParticleSystem::HandleEnabled()
{
	Renderer::HandleEnabled();
	if (m_PlaysOnActivation)
	{
		PlayOwn();
	}
}

void ParticleSystem::HandleDisabled()
{
	Renderer::HandleDisabled();
	StopOwn(true);
}

void ParticleSystem::Play()
{
	ForEachBelow(Holder(), false, [](ParticleSystem& outSystem) { outSystem.PlayOwn(); });
}

void ParticleSystem::Stop()
{
	ForEachBelow(Holder(), true, [](ParticleSystem& outSystem) { outSystem.StopOwn(true); });
}

void ParticleSystem::StopEmitting()
{
	ForEachBelow(Holder(), true, [](ParticleSystem& outSystem) { outSystem.StopOwn(false); });
}

void ParticleSystem::Clear()
{
	ForEachBelow(Holder(), true, [](ParticleSystem& outSystem) { outSystem.m_Particles.clear(); });
}

void ParticleSystem::PlayOwn()
{
	if (IsEmitting())
	{
		return;
	}
	m_IsStarted = true;
	m_ClockStart = Time::Now();
	m_ClockElapsed = 0.0;
	m_EmissionEnd = -1.0;
	m_SimulatedTo = 0.0;
	m_EmissionLeft = 0.0f;
	m_LastPosition = Holder().Position();
	m_Random = RandomSource(static_cast<std::uint64_t>(InstanceId()));
}

void ParticleSystem::StopOwn(bool inWithParticles)
{
	if (inWithParticles)
	{
		m_IsStarted = false;
		m_Particles.clear();
	}
	else if (IsEmitting())
	{
		m_EmissionEnd = Elapsed();
	}
}

double ParticleSystem::Elapsed() const
{
	return m_ClockElapsed + (Time::Now() - m_ClockStart) * m_SimulationSpeed;
}

bool ParticleSystem::IsEmitting() const
{
	return m_IsStarted && m_EmissionEnd < 0.0 && (m_IsLooping || Elapsed() < m_Duration);
}

bool ParticleSystem::IsPlaying() const
{
	if (!m_IsStarted || IsEmitting())
	{
		return m_IsStarted;
	}
	const double end = m_EmissionEnd < 0.0 ? static_cast<double>(m_Duration) : m_EmissionEnd;
	return Elapsed() < end + m_StartLifetime.Y;
}

float ParticleSystem::PlaybackTime() const
{
	const auto elapsed = static_cast<float>(m_IsStarted ? Elapsed() : 0.0);
	return m_IsLooping && m_Duration > 0.0f ? Repeat(elapsed, m_Duration) : elapsed;
}

void ParticleSystem::SetSimulationSpeed(float inSpeed)
{
	m_ClockElapsed = Elapsed();
	m_ClockStart = Time::Now();
	m_SimulationSpeed = inSpeed;
}

engine::Bounds ParticleSystem::Bounds() const
{
	// Upper limit of how far a particle can get. The exact bounds would cost more than rendering the particles.
	const float reach =
	    m_Radius + m_StartLifetime.Y * (m_StartSpeed.Y + m_StartLifetime.Y * std::abs(m_Gravity) * GRAVITY * 0.5f) +
	    m_StartSize.Y * std::max(m_EndSize, 1.0f) + Holder().WorldScale().Length();
	return {Holder().Position(), {reach, reach, reach}};
}

std::vector<Particle>& ParticleSystem::Particles()
{
	if (m_IsStarted)
	{
		m_Particles.reserve(static_cast<std::size_t>(std::max(m_MaxParticles, 0)));
		// Bursts at the beginning are visible in the first frame.
		double left = std::max(Elapsed() - m_SimulatedTo, m_SimulatedTo == 0.0 ? FIRST_STEP : 0.0);
		if (left > MAX_STEP * MAX_STEPS)
		{
			m_SimulatedTo += left - MAX_STEP * MAX_STEPS;
			left = MAX_STEP * MAX_STEPS;
		}
		while (left > 1e-6)
		{
			const auto step = static_cast<float>(std::min<double>(left, MAX_STEP));
			Simulate(step);
			left -= step;
		}
	}
	return m_Particles;
}

void ParticleSystem::Simulate(float inSeconds)
{
	const float kept = std::max(0.0f, 1.0f - m_Drag * inSeconds);
	for (std::size_t i = 0; i < m_Particles.size();)
	{
		Particle& particle = m_Particles[i];
		particle.Remaining -= inSeconds;
		if (particle.Remaining <= 0.0f)
		{
			particle = m_Particles.back();
			m_Particles.pop_back();
			continue;
		}
		particle.Velocity = particle.Velocity * kept - Vector3::Up() * (m_Gravity * GRAVITY * inSeconds);
		particle.Position += particle.Velocity * inSeconds;
		particle.Rotation += particle.Spin * inSeconds;
		++i;
	}
	const double from = m_SimulatedTo;
	m_SimulatedTo += inSeconds;
	const double end = m_EmissionEnd >= 0.0 ? m_EmissionEnd
	                   : m_IsLooping        ? m_SimulatedTo
	                                        : static_cast<double>(m_Duration);
	if (from < end)
	{
		m_EmissionLeft += m_EmissionRate * inSeconds;
		const int count = static_cast<int>(m_EmissionLeft);
		m_EmissionLeft -= static_cast<float>(count);
		Emit(count, inSeconds);
		for (const Burst& burst : m_Bursts)
		{
			// The next time the burst is due: once per loop in a looping system.
			const double rounds = m_IsLooping && m_Duration > 0.0f ? std::ceil((from - burst.Time) / m_Duration) : 0.0;
			const double time = burst.Time + std::max(rounds, 0.0) * m_Duration;
			Emit(time >= from && time < m_SimulatedTo ? burst.Count : 0, 0.0f);
		}
	}
	m_LastPosition = Holder().Position();
}

void ParticleSystem::Emit(int inCount, float inAge)
{
	const SceneObject& holder = Holder();
	const auto draw = [this](Vector2 inRange) { return m_Random.Range(inRange.X, inRange.Y); };
	const auto drawPoint = [this] {
		return Vector3{m_Random.Range(-1.0f, 1.0f), m_Random.Range(-1.0f, 1.0f), m_Random.Range(-1.0f, 1.0f)};
	};
	for (int i = 0; i < inCount && static_cast<int>(m_Particles.size()) < m_MaxParticles; ++i)
	{
		Vector3 offset;
		Vector3 direction = Vector3::Forward();
		if (m_Shape == EmitterShape::Sphere)
		{
			direction = drawPoint().Normalized();
			offset = direction * m_Random.Range(0.0f, m_Radius);
		}
		else if (m_Shape == EmitterShape::Cone)
		{
			const Vector3 turned = Quaternion::FromAxis(m_Random.Range(0.0f, 360.0f), Vector3::Forward()).Right();
			const float out = m_Random.Range(0.0f, 1.0f);
			offset = turned * (m_Radius * out);
			direction = Quaternion::FromAxis(m_Angle * out, Cross(Vector3::Forward(), turned)) * direction;
		}
		else
		{
			offset = drawPoint() * 0.5f;
		}
		Particle particle;
		particle.Position = m_IsInWorldSpace ? holder.TransformPoint(offset) : offset;
		particle.Velocity = (m_IsInWorldSpace ? holder.TransformDirection(direction) : direction) * draw(m_StartSpeed);
		// Spreads the particles along the emitter's path. Otherwise a fast emitter would leave a cluster in every
		// frame.
		if (m_IsInWorldSpace)
		{
			particle.Position +=
			    (m_LastPosition - holder.Position()) * m_Random.Range(0.0f, inAge > 0.0f ? 1.0f : 0.0f);
		}
		particle.Lifetime = particle.Remaining = draw(m_StartLifetime);
		particle.Size = draw(m_StartSize);
		particle.Rotation = draw(m_StartRotation);
		particle.Spin = draw(m_Spin);
		m_Particles.push_back(particle);
	}
}

float ParticleSystem::SizeAt(const Particle& inParticle) const
{
	return inParticle.Size * Lerp(m_EndSize, 1.0f, inParticle.Remaining / inParticle.Lifetime);
}

Color ParticleSystem::ColorAt(const Particle& inParticle) const
{
	return Lerp(m_EndColor, m_StartColor, inParticle.Remaining / inParticle.Lifetime);
}

float ParticleSystem::DissolvedAt(const Particle& inParticle) const
{
	return m_Dissolves ? 1.0f - inParticle.Remaining / inParticle.Lifetime : inParticle.Dissolved;
}

void ParticleSystem::Describe(TypeDescription& outType)
{
	DescribeRenderer(outType);
	outType.Field("Duration", &ParticleSystem::m_Duration);
	outType.Field("IsLooping", &ParticleSystem::m_IsLooping);
	outType.Field("PlaysOnActivation", &ParticleSystem::m_PlaysOnActivation);
	outType.Field("SimulationSpeed", &ParticleSystem::m_SimulationSpeed);
	outType.Field("MaxParticles", &ParticleSystem::m_MaxParticles);
	outType.Field("IsInWorldSpace", &ParticleSystem::m_IsInWorldSpace);
	outType.Field("EmissionRate", &ParticleSystem::m_EmissionRate);
	outType.Field("Bursts", &ParticleSystem::m_Bursts);
	outType.Field("Shape", &ParticleSystem::m_Shape);
	outType.Field("Angle", &ParticleSystem::m_Angle);
	outType.Field("Radius", &ParticleSystem::m_Radius);
	outType.Field("StartLifetime", &ParticleSystem::m_StartLifetime);
	outType.Field("StartSpeed", &ParticleSystem::m_StartSpeed);
	outType.Field("StartSize", &ParticleSystem::m_StartSize);
	outType.Field("StartRotation", &ParticleSystem::m_StartRotation);
	outType.Field("Spin", &ParticleSystem::m_Spin);
	outType.Field("StartColor", &ParticleSystem::m_StartColor);
	outType.Field("EndColor", &ParticleSystem::m_EndColor);
	outType.Field("EndSize", &ParticleSystem::m_EndSize);
	outType.Field("Gravity", &ParticleSystem::m_Gravity);
	outType.Field("Drag", &ParticleSystem::m_Drag);
	outType.Field("Dissolves", &ParticleSystem::m_Dissolves);
	outType.Field("Facing", &ParticleSystem::m_Facing);
	outType.Field("Stretch", &ParticleSystem::m_Stretch);
}

} // namespace engine
