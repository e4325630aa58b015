#include "game/characters/appearance/OutlineMesh.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/core/scene/TimedObject.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <cmath>

using Materials = std::vector<std::shared_ptr<engine::Material>>;

namespace
{

constexpr const char* GLOW_KEYWORD = "INVULNERABILITY_ON";
constexpr float GLOW_FADE_TIME = 0.5f;
const engine::PropertyId GLOW("_EmmisionGlobalIntensity");
const engine::PropertyId GLOW_STARTS("_GlowStarts"); // counts starts; a change ends a running fade-out

const engine::PropertyId OUTLINE_COLOR("_OutlineColor");
const engine::PropertyId FILL_COLOR("_FillColor");
const engine::PropertyId OUTLINE_WIDTH("_Outline");
constexpr float FIELD_OF_VIEW_DEFAULT = 65.0f;
constexpr float MAX_DISTANCE = 100.0f;
constexpr float MIN_CORPSE_DISTANCE = 1.0f; // minimum distance to the head of a corpse

// Returns nullptr until the player has a body.
const BasicBrain* BrainOfLocalPlayer()
{
	const PlayerGameData* const player = PlayerGameData::CurrentClient();
	const BrainHolder* const holder = player != nullptr ? player->GetComponentInChildren<BrainHolder>(true) : nullptr;
	return holder != nullptr ? holder->GetBrain() : nullptr;
}

bool IsSpectating()
{
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	return PlayerGameData::IsCurrentClientDead() || (mode != nullptr && mode->IsShowingResults());
}

const engine::Registration<OutlineMesh> OUTLINE_MESH_REGISTRATION("OutlineMesh");

} // namespace

void OutlineMesh::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Meshes", &OutlineMesh::m_Meshes);
	outType.Field("m_ResourceLoaders", &OutlineMesh::m_ResourceLoaders);
	outType.Field("m_OutlineColor", &OutlineMesh::m_OutlineColor);
	outType.Field("m_FillColor", &OutlineMesh::m_FillColor);
	outType.Field("m_HandleOutline", &OutlineMesh::m_HandleOutline);
	outType.Field("m_OutlineWidth", &OutlineMesh::m_OutlineWidth);
	outType.Field("m_RenderQueueOff", &OutlineMesh::m_RenderQueueOff);
	outType.Field("m_RenderQueueOn", &OutlineMesh::m_RenderQueueOn);
}

void OutlineMesh::HandleEnabled()
{
	Reset();
}

void OutlineMesh::HandleDisabled()
{
	++m_Run;
	FollowStatus(nullptr);
	SetInvulnerability(false);
	SetTooNear(false);
}

void OutlineMesh::CopyLookTo(OutlineMesh& outOther) const
{
	outOther.m_OutlineColor = m_OutlineColor;
	outOther.m_FillColor = m_FillColor;
	outOther.m_HandleOutline = m_HandleOutline;
	outOther.m_OutlineWidth = m_OutlineWidth;
	outOther.m_RenderQueueOff = m_RenderQueueOff;
	outOther.m_RenderQueueOn = m_RenderQueueOn;
}

void OutlineMesh::Reset()
{
	if (Holder().IsActive() && !NetworkingUtilities::IsServer())
	{
		++m_Run;
		StartTask(WaitForTextures(m_Run));
		StartTask(CheckSide(m_Run));
	}
}

std::vector<engine::Renderer*> OutlineMesh::Renderers() const
{
	std::vector<engine::Renderer*> renderers;
	for (const engine::Ref<engine::Renderer>& mesh : m_Meshes)
	{
		if (mesh)
		{
			renderers.push_back(mesh.Get());
		}
	}
	return renderers;
}

// --- Materials ---

engine::Task OutlineMesh::WaitForTextures(int inRun)
{
	co_await engine::NextFrame();
	engine::SceneObject* const parent = Holder().Parent();
	if (m_ResourceLoaders.empty() && parent != nullptr)
	{
		for (ResourceLoader_Texture* loader : parent->GetComponentsInChildren<ResourceLoader_Texture>())
		{
			m_ResourceLoaders.emplace_back(loader);
		}
	}
	for (std::size_t i = 0; i < m_ResourceLoaders.size(); ++i)
	{
		while (m_ResourceLoaders[i] && m_ResourceLoaders[i]->Holder().IsActive() &&
		       !m_ResourceLoaders[i]->IsAllLoaded())
		{
			co_await engine::NextFrame();
		}
	}
	if (inRun == m_Run)
	{
		m_Materials = CreateNewSharedMaterials(Renderers());
		SetMaterialValues();
		KeepGlowing();
	}
}

void OutlineMesh::SetMaterialValues()
{
	const int queue = IsTagged() ? m_RenderQueueOn : m_RenderQueueOff;
	for (const std::shared_ptr<engine::Material>& material : m_Materials)
	{
		material->SetOverrideTag("RenderType", IsTagged() ? "Outline" : "");
		if (queue > 0)
		{
			material->SetRenderQueue(queue);
		}
		if (IsTagged())
		{
			material->SetColor(OUTLINE_COLOR, m_OutlineColor);
			material->SetColor(FILL_COLOR, m_FillColor);
			material->SetFloat(OUTLINE_WIDTH, m_OutlineWidth);
		}
	}
}

void OutlineMesh::SetHandleOutline(bool inIsShown)
{
	m_HandleOutline = inIsShown;
	SetMaterialValues();
}

bool OutlineMesh::IsBlockingView(const engine::Camera& inCamera) const
{
	if (m_ObjectStatus && m_ObjectStatus->IsDeath())
	{
		return m_Head && engine::Distance(m_Head->Position(), inCamera.Holder().Position()) < MIN_CORPSE_DISTANCE;
	}
	const bool isOnlyWatching = IsSpectating();
	if ((!m_IsTeammate && !isOnlyWatching) || !m_ObjectStatus)
	{
		return false;
	}
	return IsNear(inCamera.Holder().Position(), m_ObjectStatus->Holder().Position(),
	              isOnlyWatching ? MIN_SPECTATOR_DISTANCE : MIN_VISIBLE_DISTANCE);
}

bool OutlineMesh::IsNear(const engine::Vector3& inOne, const engine::Vector3& inOther, float inRoom)
{
	const engine::Vector3 way = inOne - inOther;
	return std::hypot(way.X, way.Z) < inRoom && std::abs(way.Y) < MAX_CHARACTER_HEIGHT;
}

void OutlineMesh::SetTooNear(bool inIsTooNear)
{
	if (inIsTooNear != m_IsTooNear)
	{
		m_IsTooNear = inIsTooNear;
		// Includes attached objects, such as hair, but not weapons and masks: they can leave the body, and would stay
		// hidden. Their own outlines hide them.
		for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>(true))
		{
			if (renderer->GetComponentInParents<OutlineMesh>() == this)
			{
				renderer->IsTooNear = inIsTooNear;
			}
		}
	}
}

// Keeps the outline's width on the screen independent of the distance.
void OutlineMesh::HandleLateUpdate()
{
	const engine::Camera* const camera = CameraProfileManagerBase::PlayerCamera();
	SetTooNear(camera != nullptr && IsBlockingView(*camera));
	if (!IsTagged() || !m_ShowOutline || camera == nullptr)
	{
		return;
	}
	const float distance = engine::Distance(camera->Holder().Position(), Holder().Position());
	const float width =
	    std::clamp(distance, 1.0f, MAX_DISTANCE) * m_OutlineWidth * (camera->FieldOfView() / FIELD_OF_VIEW_DEFAULT);
	for (const std::shared_ptr<engine::Material>& material : m_Materials)
	{
		material->SetFloat(OUTLINE_WIDTH, width);
	}
}

Materials OutlineMesh::GetOriginalSharedMaterials(const std::vector<engine::Renderer*>& inRenderers)
{
	Materials found;
	for (const engine::Renderer* renderer : inRenderers)
	{
		for (const std::shared_ptr<engine::Material>& material : renderer->SharedMaterials())
		{
			if (material != nullptr && std::find(found.begin(), found.end(), material) == found.end())
			{
				found.push_back(material);
			}
		}
	}
	return found;
}

Materials OutlineMesh::CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers)
{
	return CreateNewSharedMaterials(inRenderers, GetOriginalSharedMaterials(inRenderers));
}

Materials OutlineMesh::CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers,
                                                const Materials& inSources)
{
	Materials copies;
	for (const std::shared_ptr<engine::Material>& source : inSources)
	{
		// An existing instance is reused, because other code may still refer to it.
		const bool isOwn =
		    std::any_of(inRenderers.begin(), inRenderers.end(),
		                [&source](const engine::Renderer* inEach) { return inEach->IsInstance(*source); });
		copies.push_back(isOwn ? source : std::make_shared<engine::Material>(*source));
	}
	for (engine::Renderer* renderer : inRenderers)
	{
		Materials materials = renderer->SharedMaterials();
		for (std::shared_ptr<engine::Material>& material : materials)
		{
			const auto found = std::find(inSources.begin(), inSources.end(), material);
			if (found != inSources.end())
			{
				material = copies[static_cast<std::size_t>(found - inSources.begin())];
			}
		}
		renderer->SetSharedMaterials(std::move(materials));
	}
	return copies;
}

// --- Side ---

engine::Task OutlineMesh::CheckSide(int inRun)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	if (inRun != m_Run)
	{
		co_return;
	}
	auto* status = GetComponent<ObjectStatus>();
	FollowStatus(status != nullptr ? status : Holder().Root().GetComponent<ObjectStatus>());
	engine::Ref<BrainHolder> brain;
	if (m_ObjectStatus)
	{
		brain = m_ObjectStatus->GetComponentInChildren<BrainHolder>(true);
	}
	if (brain)
	{
		while (BrainOfLocalPlayer() == nullptr)
		{
			co_await engine::NextFrame();
		}
		co_await engine::NextFrame();
		const BasicBrain* const player = BrainOfLocalPlayer();
		if (inRun != m_Run || !brain || brain->GetBrain() == nullptr || player == nullptr)
		{
			co_return;
		}
		m_ShowOutline = player->Side == brain->GetBrain()->Side;
		m_IsTeammate = m_ShowOutline && player != brain->GetBrain();
		SetMaterialValues();
	}
	UpdateLayer();
}

void OutlineMesh::UpdateLayer()
{
	const bool isOutlined = m_ShowOutline && (!m_ObjectStatus || !m_ObjectStatus->IsDeath());
	for (engine::Renderer* renderer : Renderers())
	{
		renderer->Holder().SetLayerRecursively(isOutlined ? Physics::Friend : Physics::Default);
	}
}

void OutlineMesh::FollowStatus(ObjectStatus* inStatus)
{
	m_StatusSubscriptions.End();
	m_ObjectStatus = inStatus;
	m_Head = nullptr;
	if (m_ObjectStatus)
	{
		if (auto* ragdoll = m_ObjectStatus->GetComponentInChildren<RagdollController>(true))
		{
			m_Head = ragdoll->GetBoneTransform(engine::BodyBone::Head);
		}
		m_StatusSubscriptions.Add(m_ObjectStatus->OnDestruction, this, &OutlineMesh::HandleDestruction);
		m_StatusSubscriptions.Add(m_ObjectStatus->OnReset, this, &OutlineMesh::HandleRevival);
	}
}

// --- Glow ---

// New material instances don't glow yet, and newly attached equipment must match the rest of the body.
void OutlineMesh::KeepGlowing()
{
	if (const auto* body = GetComponentInParents<ObjectStatus>())
	{
		const std::vector<OutlineMesh*> all = body->Holder().GetComponentsInChildren<OutlineMesh>();
		m_IsInvulnerable =
		    std::any_of(all.begin(), all.end(), [](const OutlineMesh* inOther) { return inOther->m_IsInvulnerable; });
	}
	for (const std::shared_ptr<engine::Material>& material : m_Materials)
	{
		m_IsInvulnerable ? StartInvulnerability(*material) : StopInvulnerabilityImmediate(*material);
	}
}

void OutlineMesh::SetInvulnerability(bool inIsActive)
{
	m_IsInvulnerable = inIsActive;
	for (const std::shared_ptr<engine::Material>& material : m_Materials)
	{
		if (inIsActive)
		{
			StartInvulnerability(*material);
		}
		else if (Holder().IsActive() && material->IsKeywordEnabled(GLOW_KEYWORD))
		{
			StartTask(StopInvulnerability(material));
		}
		else
		{
			StopInvulnerabilityImmediate(*material);
		}
	}
}

void OutlineMesh::StartInvulnerability(engine::Material& outMaterial)
{
	outMaterial.SetFloat(GLOW, 1.0f);
	outMaterial.SetFloat(GLOW_STARTS, outMaterial.GetFloat(GLOW_STARTS) + 1.0f);
	outMaterial.EnableKeyword(GLOW_KEYWORD);
}

engine::Task OutlineMesh::StopInvulnerability(std::shared_ptr<engine::Material> inMaterial)
{
	const float starts = inMaterial->GetFloat(GLOW_STARTS);
	const TimeManipulation::TimedObjectNotCompensate fade(GLOW_FADE_TIME);
	while (engine::Time::Now() < fade)
	{
		inMaterial->SetFloat(GLOW, 1.0f - fade.Normalized01());
		co_await engine::NextFrame();
		if (inMaterial->GetFloat(GLOW_STARTS) != starts)
		{
			co_return;
		}
	}
	StopInvulnerabilityImmediate(*inMaterial);
}

void OutlineMesh::StopInvulnerabilityImmediate(engine::Material& outMaterial)
{
	outMaterial.DisableKeyword(GLOW_KEYWORD);
}
