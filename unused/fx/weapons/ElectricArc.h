#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"

#include <array>
#include <memory>
#include <vector>

namespace engine
{
class LineRenderer;
class Material;
class ParticleSystem;
template <class Record>
class RecordDescription;
} // namespace engine

// Electric arc (lightning bolt) from its object to a target. Gets a new shape several times a second, jitters in
// between, and removes itself after m_Duration.
class ElectricArc final : public engine::Component
{
public:
	struct TargetInfo
	{
		engine::Ref<engine::SceneObject> m_Target; // unset: m_TargetPosition
		engine::Vector3 m_TargetPosition;
		float m_MoveOffset = 1.0f;                                  // maximum drift of the end, metres per second
		engine::Vector3 m_PlaneNormal = engine::Vector3::Forward(); // normal of the surface at the end
		bool m_PlaneInWorldSpace = true;

		static void Describe(engine::RecordDescription<TargetInfo>& outRecord);
	};
	struct RendererInfo
	{
		std::shared_ptr<engine::Material> m_Material;
		engine::Template m_Particle; // sparks at the end; optional

		static void Describe(engine::RecordDescription<RendererInfo>& outRecord);
	};
	struct ArcParameters
	{
		int m_FragmentsPerMeter = 20;
		engine::Vector2 m_Thickness{0.01f, 0.03f};
		float m_StartEndAreaSize = 0.0f; // distance of the ends from the line
		// Each from 0 to 5.
		float m_LightningAmplitude = 0.3f;
		float m_LightningFuzziness = 0.14f;
		float m_LightningAgility = 0.43f;

		static void Describe(engine::RecordDescription<ArcParameters>& outRecord);
	};

	// Set these before the component starts.
	float m_Duration = 5.0f;     // 0 or less: unlimited
	float m_MaxDistance = -1.0f; // removed if the target is farther; negative: unlimited
	TargetInfo m_TargetInfo;
	RendererInfo m_RendererInfo;
	ArcParameters m_ArcParameters;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleLateUpdate() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	// m_Position is relative to the straight line to the end: sideways, up, and the fraction of the line's length.
	struct VertexInfo
	{
		engine::Vector3 m_Position;
		engine::Vector2 m_AgilityMax;
		engine::Vector2 m_AgilityActualPos;
	};

	void SetupConstants();
	void CreateLine();
	void SetupVertices();
	std::array<float, 3> DetermineYOffset(const engine::Vector3& inDirection) const;
	void ScheduleReset();
	void UpdateLine(const engine::Vector3& inEnd);
	void HandleAgility(VertexInfo& outVertex) const;
	void UpdateSparks(const engine::Vector3& inEnd) const;
	engine::Vector3 GetTargetPos() const;

	engine::Vector2 m_Recreate{0.2f, 0.3f}; // minimum and maximum seconds until the next random shape

	std::vector<VertexInfo> m_Vertices;
	engine::Ref<engine::LineRenderer> m_LineRenderer;
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	double m_ResetTime = 0.0;
	double m_EndTime = 0.0;
	engine::Vector2 m_SinusOffset;
	float m_SinusSpeed = 0.0f;
	engine::Vector3 m_MoveDirection;
	engine::Vector3 m_ActualMoveOffset;
};

// Creates electric arcs from its object to the surfaces around it, for a few seconds after it is enabled. Existing arcs
// go on when it is disabled.
class ElectricEffectArea final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task StartEffect(int inTaskID);
	void PregenerateElectricArc(int inCount);
	void CreateElectricArc(const engine::Vector3& inPoint, const engine::Vector3& inNormal);
	void TryCreateElectricArc();
	engine::Vector3 LimitDirection(const engine::Vector3& inDirection) const;

	ElectricArc::RendererInfo m_RenderInfo;
	ElectricArc::ArcParameters m_AcrParameters;
	engine::Vector2 m_EffectDuration{4.0f, 4.0f};
	engine::Vector2 m_OneArcDuration{1.0f, 3.0f};
	int m_MaxArcCount = 5;
	float m_MaxArcLength = 4.0f;
	float m_CreateNewAfter = 0.5f;

	std::vector<engine::Ref<ElectricArc>> m_LightningBolts;
	engine::Ref<engine::SceneObject> m_RootTransform;
	int m_TaskID = 0;
};
