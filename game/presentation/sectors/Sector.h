#pragma once

#include "game/presentation/quality/LODDefs.h"
#include "game/presentation/sectors/Portal.h"
#include "game/presentation/sectors/SharedObjects.h"

#include <array>

namespace engine
{
class AudioSource;
class ClipPlayer;
class Light;
template <class Record>
class RecordDescription;
} // namespace engine

// Visibility sector: a room or a stretch of street. Its contents are enabled only while the viewer could see them, and
// only those of the current quality level. SectorGraph decides which sectors are visible; this class switches the
// contents. Its volume consists of the object's triggers.
class Sector : public engine::Component
{
public:
	// Level designers fill one of each holder per quality level. The first holder is used at all levels.
	static constexpr std::size_t LEVELS = 5;

	// Connection to another sector. Always open if it has no portal.
	struct SConnectionInfo
	{
		engine::Ref<Portal> m_Portal;
		engine::Ref<Sector> m_Sector;

		static void Describe(engine::RecordDescription<SConnectionInfo>& outRecord);
	};

	struct MeshRendererHolder
	{
		std::vector<engine::Ref<engine::Renderer>> m_MeshRenderers;
		std::vector<engine::Ref<engine::Renderer>> m_SharedMeshRenderers;    // also listed by other sectors
		std::vector<engine::Ref<engine::Renderer>> m_ExclusiveMeshRenderers; // visible only from inside
		std::vector<std::shared_ptr<SharedRenderer>> m_LinkedSharedMeshRenderers;
		std::vector<std::shared_ptr<SharedRenderer>> m_LinkedExclusiveMeshRenderers;

		static void Describe(engine::RecordDescription<MeshRendererHolder>& outRecord);
	};

	template <class Shared, class Object>
	struct ObjectHolder
	{
		std::vector<engine::Ref<Object>> m_Objects;
		std::vector<engine::Ref<Object>> m_SharedObjects;
		std::vector<std::shared_ptr<Shared>> m_LinkedObjects;

		static void Describe(engine::RecordDescription<ObjectHolder>& outRecord)
		{
			outRecord.Field("m_Objects", &ObjectHolder::m_Objects);
			outRecord.Field("m_SharedObjects", &ObjectHolder::m_SharedObjects);
		}
	};
	using LightHolder = ObjectHolder<SharedComponent<engine::Light>, engine::Light>;
	using AudioSourceHolder = ObjectHolder<SharedBehavior<engine::AudioSource>, engine::AudioSource>;
	using AnimationHolder = ObjectHolder<SharedBehavior<engine::ClipPlayer>, engine::ClipPlayer>;
	using ScriptHolder = ObjectHolder<SharedBehavior<engine::Component>, engine::Component>;
	using ComponentHolder = ObjectHolder<SharedComponent<engine::Component>, engine::Component>;

	const std::vector<SConnectionInfo>& Neighbours() const { return m_Neighbours; }
	void ClearAllConnections() { m_Neighbours.clear(); }

	void Show();
	void Hide();
	bool IsShown() const { return m_IsShown; }

	// Called when the viewer enters or leaves: switch the dependent portals, and the renderers that are visible only
	// from inside.
	void HandleEnteringSector();
	void HandleLeavingSector();

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleTriggerEntered(engine::Collider& inCollider) override;
	void HandleTriggerLeft(engine::Collider& inCollider) override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Returns false if the sectors are already connected. For tools.
	bool AddConnection(Sector& inOther, Portal* inPortal);

protected:
	virtual void HandleCollisionEntering(engine::Collider&) {}
	virtual void HandleCollisionLeaving(engine::Collider&) {}

private:
	using LOD = LODDefs::LOD;

	void Switch(bool inIsOn, LOD inGraphicLOD, LOD inEffectLOD);
	void SwitchMeshRenderers(bool inIsOn, LOD inLOD);
	void SwitchExclusiveRenderers(bool inIsOn);
	void StartMeshRenderers();
	engine::Task CloseSectorDelayed(int inTaskID);
	template <class Visit>
	void VisitObjectHolders(Visit inVisit);

	int m_LayerMask = Physics::Bit(Physics::PlayerTriggerCollider);
	std::vector<engine::Ref<PortalBase>> m_OpenPortalWhenEntering;
	std::vector<engine::Ref<PortalBase>> m_ClosePortalWhenEntering;
	std::vector<engine::Ref<PortalBase>> m_ClosePortalWhenLeaving;
	bool m_UseOcclusionCulling = false;
	std::vector<SConnectionInfo> m_Neighbours;
	std::array<MeshRendererHolder, LEVELS> m_MeshRenderers;
	std::array<LightHolder, LEVELS> m_Lights;
	std::array<AudioSourceHolder, LEVELS> m_AudioSources;
	std::array<AnimationHolder, LEVELS> m_Animations;
	std::array<ScriptHolder, LEVELS> m_Scripts;
	std::array<ComponentHolder, LEVELS> m_OtherComponents;
	bool m_DrawGizmo = true;

	bool m_IsShown = false;
	SectorState m_SectorState = SectorState::Closed;
	int m_SectorExitTaskID = 0;
};

class Sector_Wrapper final : public Sector
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color{0.0f, 1.0f, 0.0f, 0.2f};
};
