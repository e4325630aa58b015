/*
 * Draws flickering lightning between an object and a target, and scatters such arcs around an
 * area. An arc stores its shape in a space of its own, where Z is the fraction of the way and X
 * and Y are sideways offsets. SetupVertices draws a new shape at random intervals;
 * HandleLateUpdate animates it, and UpdateLine turns and stretches it to the current end points.
 * ElectricEffectArea runs a task that adds arcs to its own object and forgets those that have
 * removed themselves.
 */
#include "unused/fx/weapons/ElectricArc.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/scene/Physics.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using engine::Quaternion;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<ElectricArc> ELECTRIC_ARC_REGISTRATION("ElectricArc");
const engine::Registration<ElectricEffectArea> ELECTRIC_AREA_REGISTRATION("ElectricEffectArea");

constexpr float PI = std::numbers::pi_v<float>;
constexpr int FEWEST_FRAGMENTS = 30;
// Slightly more than a full period of 2 pi, so that the whole cycle is covered.
constexpr float ANY_PHASE = 6.5f;
constexpr float SPARKS_FADE_SECONDS = 3.0f;

float RandomPhase()
{
	return Random::Range(0.0f, ANY_PHASE);
}

// Returns the offset of the arc at a fraction of its length: a sum of sine waves of different frequencies.
float Bend(const std::array<float, 3>& inPhases, float inAlong)
{
	// The first wave spans half a period and forms the main bulge; the faster ones add kinks.
	// Halfway along, phases of 0 give 2.1 and phases of pi give -2.1, which DetermineYOffset uses
	// to choose the side.
	return std::sin(inPhases[0] + PI * inAlong) * 2.1f + std::sin(inPhases[1] + 4.0f * PI * inAlong) * 0.7f +
	       std::sin(inPhases[0] + 15.0f * PI * inAlong) * 0.14f * std::sin(inPhases[2] + 2.0f * PI * inAlong);
}

// Returns 1 and -1 alternately: the counter runs from 0 to 1, then from 0 to -1, and so on.
float Swing(float& ioCounter, float inSpeed)
{
	const float way = ioCounter >= 0.0f ? 1.0f : -1.0f;
	ioCounter += way * inSpeed * engine::Time::Delta();
	// Restarts just beside zero, because the sign of the counter stores the direction. At speed 10
	// the direction changes about every 0.1 seconds.
	ioCounter = ioCounter > 1.0f ? -0.001f : ioCounter < -1.0f ? 0.001f : ioCounter;
	return way;
}

} // namespace

void ElectricArc::TargetInfo::Describe(engine::RecordDescription<TargetInfo>& outRecord)
{
	outRecord.Field("m_Target", &TargetInfo::m_Target);
	outRecord.Field("m_TargetPosition", &TargetInfo::m_TargetPosition);
	outRecord.Field("m_MoveOffset", &TargetInfo::m_MoveOffset);
	outRecord.Field("m_PlaneNormal", &TargetInfo::m_PlaneNormal);
	outRecord.Field("m_PlaneInWorldSpace", &TargetInfo::m_PlaneInWorldSpace);
}

void ElectricArc::RendererInfo::Describe(engine::RecordDescription<RendererInfo>& outRecord)
{
	outRecord.Field("m_Material", &RendererInfo::m_Material);
	outRecord.Field("m_Particle", &RendererInfo::m_Particle);
}

void ElectricArc::ArcParameters::Describe(engine::RecordDescription<ArcParameters>& outRecord)
{
	outRecord.Field("m_FragmentsPerMeter", &ArcParameters::m_FragmentsPerMeter);
	outRecord.Field("m_Thickness", &ArcParameters::m_Thickness);
	outRecord.Field("m_StartEndAreaSize", &ArcParameters::m_StartEndAreaSize);
	outRecord.Field("m_LightningAmplitude", &ArcParameters::m_LightningAmplitude);
	outRecord.Field("m_LightningFuzziness", &ArcParameters::m_LightningFuzziness);
	outRecord.Field("m_LightningAgility", &ArcParameters::m_LightningAgility);
}

void ElectricArc::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Duration", &ElectricArc::m_Duration);
	outType.Field("m_Recreate", &ElectricArc::m_Recreate);
	outType.Field("m_MaxDistance", &ElectricArc::m_MaxDistance);
	outType.Field("m_TargetInfo", &ElectricArc::m_TargetInfo);
	outType.Field("m_RendererInfo", &ElectricArc::m_RendererInfo);
	outType.Field("m_ArcParameters", &ElectricArc::m_ArcParameters);
}

void ElectricArc::HandleStarted()
{
	if (engine::SceneObject* sparks = m_RendererInfo.m_Particle.Instantiate(&Holder()))
	{
		sparks->SetLayerRecursively(Holder().Layer());
		m_ParticleSystem = sparks->GetComponentInChildren<engine::ParticleSystem>();
		if (m_ParticleSystem)
		{
			m_ParticleSystem->Play();
		}
	}
	// The order matters: SetupVertices reads the clamped parameters and needs the line renderer.
	SetupConstants();
	CreateLine();
	SetupVertices();
	ScheduleReset();
	m_EndTime = engine::Time::Now() + m_Duration;
}

void ElectricArc::SetupConstants()
{
	m_ArcParameters.m_StartEndAreaSize = engine::Clamp01(m_ArcParameters.m_StartEndAreaSize);
	for (float* value : {&m_ArcParameters.m_LightningAmplitude, &m_ArcParameters.m_LightningFuzziness,
	                     &m_ArcParameters.m_LightningAgility})
	{
		*value = std::clamp(*value, 0.0f, 5.0f);
	}
	m_SinusOffset.Y = RandomPhase();
	m_SinusOffset.X = RandomPhase();
	m_SinusSpeed = Random::Range(1.5f, 2.5f);
}

void ElectricArc::CreateLine()
{
	engine::SceneObject& bolt = engine::SceneObject::Create("LightningBolt", &Holder());
	bolt.SetLayer(Holder().Layer());
	m_LineRenderer = bolt.AddComponent<engine::LineRenderer>();
	m_LineRenderer->SetSharedMaterial(m_RendererInfo.m_Material);
	// UpdateLine passes world positions, so the parent's pose must not be applied again.
	m_LineRenderer->SetInWorldSpace(true);
	m_LineRenderer->SetCastsShadow(false);
}

void ElectricArc::ScheduleReset()
{
	m_ResetTime = engine::Time::Now() + Random::Range(m_Recreate.X, m_Recreate.Y);
}

Vector3 ElectricArc::GetTargetPos() const
{
	// The fixed position serves when there is no target object.
	return m_TargetInfo.m_Target ? m_TargetInfo.m_Target->Position() : m_TargetInfo.m_TargetPosition;
}

// --- Shape ---

void ElectricArc::SetupVertices()
{
	const Vector3 way = GetTargetPos() - Holder().Position();
	// At 5 fragments per metre, 10 metres give 50 points, while 2 metres would give 10 and are
	// raised to 30. The number stays until the next reset, even if the distance changes.
	const int count = std::max(static_cast<int>(way.Length() * static_cast<float>(m_ArcParameters.m_FragmentsPerMeter)),
	                           FEWEST_FRAGMENTS);
	m_LineRenderer->SetPositionCount(count);
	// Lies in the plane of the surface, so the end of the arc creeps along it. Each reset puts the
	// end back on the target.
	m_MoveDirection = ProjectOnPlane(Random::InUnitSphere(), m_TargetInfo.m_PlaneNormal);
	m_ActualMoveOffset = {};
	m_Vertices.resize(static_cast<std::size_t>(count));
	const float scatter = m_ArcParameters.m_LightningFuzziness * 0.13f;
	for (std::size_t i = 0; i < m_Vertices.size(); ++i)
	{
		VertexInfo& vertex = m_Vertices[i];
		const auto aside = static_cast<float>(Random::Range(-1, 1));
		const auto up = static_cast<float>(Random::Range(-1, 1));
		vertex.m_Position = {aside * scatter, up * scatter, static_cast<float>(i) / static_cast<float>(count)};
		vertex.m_AgilityMax = {Random::Range(10.0f, 15.0f), Random::Range(10.0f, 15.0f)};
		vertex.m_AgilityActualPos = {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
	}
	const std::array<float, 3> up = DetermineYOffset(way.Normalized());
	const std::array<float, 3> aside = {RandomPhase(), RandomPhase(), RandomPhase()};
	const float amplitude = m_ArcParameters.m_LightningAmplitude;
	// Gives the ends a minimum reach of m_StartEndAreaSize, where the sine alone would pin them to
	// the axis. With size 0.2 and amplitude 2 this is 0.1, so the reach is 0.2 at the start and 2
	// in the middle. Amplitude 0 must not be divided by.
	const float least = amplitude > 0.0f ? m_ArcParameters.m_StartEndAreaSize / amplitude : 0.0f;
	for (VertexInfo& vertex : m_Vertices)
	{
		const float along = vertex.m_Position.Z;
		const float reach = std::max(std::sin(PI * along), least) * amplitude;
		vertex.m_Position.Y += Bend(up, along) * reach;
		// Half as strong as the vertical bend, so the bulge away from the surface dominates.
		vertex.m_Position.X += Bend(aside, along) * reach * 0.5f;
	}
}

// Makes the arc bulge away from the surface. Random if the arc meets it nearly at a right angle.
std::array<float, 3> ElectricArc::DetermineYOffset(const Vector3& inDirection) const
{
	const bool isInWorld = m_TargetInfo.m_PlaneInWorldSpace;
	const Vector3& normal = m_TargetInfo.m_PlaneNormal;
	// A normal that isn't in world space is given in the arc's own frame, where the way is always
	// forward. Below -0.7, the arc comes within about 45 degrees of the surface's normal, and
	// neither side is preferred.
	if (Dot(normal, isInWorld ? inDirection : Vector3::Forward()) < -0.7f)
	{
		return {RandomPhase(), RandomPhase(), RandomPhase()};
	}
	// Brings the normal into the arc's frame. UpdateLine uses the same FromTo rotation for world
	// planes, so up means the same side in both.
	const Vector3 seen = isInWorld ? Quaternion::FromTo(Vector3::Forward(), inDirection).Inverse() * normal : normal;
	const float phase = seen.Y > 0.0f ? 0.0f : PI;
	return {phase, phase, phase};
}

// --- Update ---

void ElectricArc::HandleLateUpdate()
{
	const double now = engine::Time::Now();
	// A duration of 0 or less means no time limit.
	if (m_Duration > 0.0f && now >= m_EndTime)
	{
		// HandleDestroyed clears up the line and the sparks. Return at once, since the component
		// is on its way out.
		Holder().RemoveComponent(*this);
		return;
	}
	if (now > m_ResetTime)
	{
		ScheduleReset();
		SetupVertices();
	}
	m_ActualMoveOffset += m_MoveDirection * (m_TargetInfo.m_MoveOffset * engine::Time::Delta());
	const Vector3 target = GetTargetPos();
	// Measured to the target itself, without the creeping offset. A maximum of 0 or less turns the
	// check off.
	if (m_MaxDistance > 0.0f && Distance(target, Holder().Position()) > m_MaxDistance)
	{
		Holder().RemoveComponent(*this);
		return;
	}
	UpdateLine(target + m_ActualMoveOffset);
	UpdateSparks(target + m_ActualMoveOffset);
}

void ElectricArc::UpdateLine(const Vector3& inEnd)
{
	const Vector3 origin = Holder().Position();
	const Vector3 way = inEnd - origin;
	const float length = way.Length();
	const Quaternion turned = m_TargetInfo.m_PlaneInWorldSpace ? Quaternion::FromTo(Vector3::Forward(), way)
	                                                           : Quaternion::LookRotation(way, Holder().Up());
	// Reduced in double precision first, because a large time would lose its fine steps as a
	// float. The cosines below repeat after 2 pi, so the result is the same.
	const auto now = static_cast<float>(std::fmod(engine::Time::Now(), 2.0 * std::numbers::pi));
	for (std::size_t i = 0; i < m_Vertices.size(); ++i)
	{
		VertexInfo& vertex = m_Vertices[i];
		Vector3& place = vertex.m_Position;
		const float along = PI * place.Z;
		// Added to the stored shape, so it builds up between resets. The sine makes it zero at the
		// start and strongest in the middle.
		const float drift = m_ArcParameters.m_LightningAmplitude * m_SinusSpeed * 0.03f * std::sin(along);
		place.Y += drift * std::cos(m_SinusOffset.Y + now + along);
		place.X += drift * std::cos(m_SinusOffset.X + now + along);
		// The first and last points are left out, so the ends don't jitter.
		if (i > 0 && i + 1 < m_Vertices.size())
		{
			HandleAgility(vertex);
		}
		// Only Z is scaled by the length: a target that moves away stretches the arc without
		// widening its bends.
		m_LineRenderer->SetPosition(static_cast<int>(i), origin + turned * Vector3{place.X, place.Y, length * place.Z});
	}
	const auto left = static_cast<float>(m_ResetTime - engine::Time::Now());
	// Depends on the time until the next reset: with duration 2 and 0.5 seconds left, the share is
	// 0.75. Arcs without a time limit use m_Thickness.Y throughout.
	const float share = m_Duration > 0.0f ? engine::Clamp01(1.0f - left / m_Duration) : 1.0f;
	const float width = engine::Lerp(m_ArcParameters.m_Thickness.X, m_ArcParameters.m_Thickness.Y, share);
	m_LineRenderer->SetWidth(width, width);
}

void ElectricArc::HandleAgility(VertexInfo& outVertex) const
{
	const float step = m_ArcParameters.m_LightningAgility * engine::Time::Delta();
	// Equal times in both directions make the point swing around its place. Agility 1 at speed 10
	// moves it by about 0.1 units before it turns back.
	outVertex.m_Position.X += Swing(outVertex.m_AgilityActualPos.X, outVertex.m_AgilityMax.X) * step;
	outVertex.m_Position.Y += Swing(outVertex.m_AgilityActualPos.Y, outVertex.m_AgilityMax.Y) * step;
}

void ElectricArc::UpdateSparks(const Vector3& inEnd) const
{
	if (!m_ParticleSystem)
	{
		return;
	}
	engine::SceneObject& sparks = m_ParticleSystem->Holder();
	sparks.SetPosition(inEnd);
	// A zero normal gives no direction to look in; the sparks then keep their rotation.
	if (m_TargetInfo.m_PlaneInWorldSpace && !(m_TargetInfo.m_PlaneNormal == Vector3::Zero()))
	{
		sparks.SetRotation(Quaternion::LookRotation(m_TargetInfo.m_PlaneNormal));
	}
}

void ElectricArc::HandleEnabled()
{
	// May run before HandleStarted, when there is no line yet.
	if (m_LineRenderer)
	{
		m_LineRenderer->SetEnabled(true);
	}
}

void ElectricArc::HandleDisabled()
{
	if (m_LineRenderer)
	{
		m_LineRenderer->SetEnabled(false);
	}
}

// Sparks that are already flying fade out before their object is destroyed.
void ElectricArc::HandleDestroyed()
{
	if (m_LineRenderer)
	{
		// The line is a separate child object, which would remain when just this component is
		// removed.
		m_LineRenderer->Holder().Destroy();
	}
	if (m_ParticleSystem)
	{
		m_ParticleSystem->StopEmitting();
		m_ParticleSystem->Holder().DestroyAfter(SPARKS_FADE_SECONDS);
	}
}

// --- ElectricEffectArea ---

void ElectricEffectArea::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RenderInfo", &ElectricEffectArea::m_RenderInfo);
	outType.Field("m_AcrParameters", &ElectricEffectArea::m_AcrParameters);
	outType.Field("m_EffectDuration", &ElectricEffectArea::m_EffectDuration);
	outType.Field("m_OneArcDuration", &ElectricEffectArea::m_OneArcDuration);
	outType.Field("m_MaxArcCount", &ElectricEffectArea::m_MaxArcCount);
	outType.Field("m_MaxArcLength", &ElectricEffectArea::m_MaxArcLength);
	outType.Field("m_CreateNewAfter", &ElectricEffectArea::m_CreateNewAfter);
}

void ElectricEffectArea::HandleCreated()
{
	// Without a parent, the object serves as its own root.
	m_RootTransform = Holder().Parent() != nullptr ? *Holder().Parent() : Holder();
}

void ElectricEffectArea::HandleEnabled()
{
	// The new number ends a task from an earlier activation, so two effects don't go on side by
	// side.
	StartTask(StartEffect(++m_TaskID));
}

engine::Task ElectricEffectArea::StartEffect(int inTaskID)
{
	co_await engine::NextFrame();
	const double end = engine::Time::Now() + Random::Range(m_EffectDuration.X, m_EffectDuration.Y);
	// These first arcs don't depend on a raycast and aren't checked against m_MaxArcCount.
	PregenerateElectricArc(3);
	while (engine::Time::Now() < end && inTaskID == m_TaskID)
	{
		// Arcs that have ended leave empty references, which must go before counting or they would
		// block new arcs.
		std::erase_if(m_LightningBolts, [](const engine::Ref<ElectricArc>& inArc) { return !inArc; });
		if (static_cast<int>(m_LightningBolts.size()) < m_MaxArcCount)
		{
			TryCreateElectricArc();
		}
		co_await engine::Seconds(m_CreateNewAfter);
	}
}

void ElectricEffectArea::PregenerateElectricArc(int inCount)
{
	const auto drawSide = [] { return Random::Range(-1.0f, 1.0f) >= 0.0f ? 1.0f : -1.0f; };
	for (int i = 0; i < inCount; ++i)
	{
		// Sign and distance are drawn separately, which keeps the points out of the middle: each
		// coordinate is 0.5 to 1 away from the root, on either side, at the root's height.
		const float sideX = drawSide();
		const float sideZ = drawSide();
		const float awayX = Random::Range(0.5f, 1.0f);
		const float awayZ = Random::Range(0.5f, 1.0f);
		CreateElectricArc(m_RootTransform->Position() + Vector3{sideX * awayX, 0.0f, sideZ * awayZ}, Vector3::Up());
	}
}

void ElectricEffectArea::CreateElectricArc(const Vector3& inPoint, const Vector3& inNormal)
{
	auto& arc = Holder().AddComponent<ElectricArc>();
	// These fields must be set before the arc's HandleStarted, which reads the target, sparks,
	// material and duration.
	arc.m_TargetInfo.m_TargetPosition = inPoint;
	arc.m_TargetInfo.m_PlaneNormal = inNormal;
	arc.m_RendererInfo = m_RenderInfo;
	arc.m_ArcParameters = m_AcrParameters;
	arc.m_Duration = Random::Range(m_OneArcDuration.X, m_OneArcDuration.Y);
	// Leaves slack for movement after the raycast: an arc found within 4 metres breaks beyond 6.
	arc.m_MaxDistance = m_MaxArcLength * 1.5f;
	m_LightningBolts.emplace_back(arc);
}

void ElectricEffectArea::TryCreateElectricArc()
{
	constexpr float SHORTEST = 0.5f;
	const Vector3 direction = LimitDirection(Random::OnUnitSphere());
	const auto hit =
	    engine::PhysicsWorld::Raycast({Holder().Position(), direction}, m_MaxArcLength, Physics::StaticObjects);
	// A miss, or a surface closer than this, yields no arc; the task tries again after its next
	// wait.
	if (hit && hit->Distance > SHORTEST)
	{
		CreateElectricArc(hit->Point, hit->Normal);
	}
}

// Changes directions that point steeply down, or along the axis in which the root looks.
Vector3 ElectricEffectArea::LimitDirection(const Vector3& inDirection) const
{
	// Squared, so the limit eases in with the distance from the root: -0.2 at the root, -0.35 at
	// half a metre, -0.8 from one metre on. Directions below it are mirrored upwards.
	const float away = (Holder().Position() - m_RootTransform->Position()).SquaredLength();
	if (inDirection.Y < engine::Lerp(-0.2f, -0.8f, engine::Clamp01(away)))
	{
		return {inDirection.X, -inDirection.Y, inDirection.Z};
	}
	if (std::abs(Dot(inDirection, m_RootTransform->Forward())) > 0.8f)
	{
		// Swapping X and Z turns a direction along the world's z axis onto the x axis, and keeps
		// its length.
		return {inDirection.Z, inDirection.Y, inDirection.X};
	}
	return inDirection;
}
