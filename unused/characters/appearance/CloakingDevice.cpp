/*
 * Fades an object between visible and cloaked by driving its materials and lights from one
 * visibility value, 1 for visible and 0 for cloaked. Turn starts a fade, VisibilityTo advances it
 * frame by frame, and RandomFlash shimmers once the cloaked state is reached. These tasks share
 * m_TaskID: a new fade raises it, and older tasks stop when they see that their number is out of
 * date. A device with a root listens to the root's state changes and makes the same turns.
 */
#include "unused/characters/appearance/CloakingDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/ObjectStatus.h"

#include <algorithm>

using engine::Random;

namespace
{

const engine::Registration<CloakingDevice> CLOAKING_DEVICE_REGISTRATION("CloakingDevice");

const engine::PropertyId COLOR("_Color");
const engine::PropertyId VISIBILITY("_Visibility");
const engine::PropertyId CUTOFF("_Cutoff");
const engine::PropertyId CUTOFF_EDGE_GLOW("_CutoffEdgeGlow");
const engine::PropertyId CUTOFF_MAP("_CutoffMap");

constexpr float CUTOFF_CLOAKED = 1.0f; // completely dissolved
constexpr float CUTOFF_VISIBLE = -0.2f;
constexpr int CLOAKED_QUEUE_ADD = 50;

constexpr float FIRST_FLASH_AFTER = 2.0f;
constexpr float CLOAK_FLASH_SECONDS = 0.5f;
constexpr float QUICK_FLASH_SECONDS = 0.2f;

} // namespace

void CloakingDevice::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CloakingMaterial", &CloakingDevice::m_CloakingMaterial);
	outType.Field("m_Duration", &CloakingDevice::m_Duration);
	outType.Field("m_CloakingOn", &CloakingDevice::m_CloakingOn);
	outType.Field("m_CloakingOff", &CloakingDevice::m_CloakingOff);
	outType.Field("m_AudioSource", &CloakingDevice::m_AudioSource);
	outType.Field("m_ObjectStatus", &CloakingDevice::m_ObjectStatus);
	outType.Field("m_RenderQueueVisible", &CloakingDevice::m_RenderQueueVisible);
	outType.Field("m_RenderQueueCloaked", &CloakingDevice::m_RenderQueueCloaked);
	outType.Field("RootTransform", &CloakingDevice::RootTransform);
}

void CloakingDevice::HandleCreated()
{
	// Lights are gathered only here, with the intensity that later fades scale. Lights attached
	// afterwards are not faded.
	for (engine::Light* light : Holder().GetComponentsInChildren<engine::Light>())
	{
		m_Lights.push_back({light, light->Intensity()});
	}
}

// Compares by identity. CollectMaterials runs again before each fade and shimmer, and a material
// added twice could have its faded alpha stored as the original.
bool CloakingDevice::Knows(const std::shared_ptr<engine::Material>& inMaterial) const
{
	const auto isIn = [&inMaterial](const std::vector<std::shared_ptr<engine::Material>>& inList) {
		return std::find(inList.begin(), inList.end(), inMaterial) != inList.end();
	};
	return isIn(m_CloakMaterials) || isIn(m_FlashMaterials) ||
	       std::any_of(m_OtherMaterials.begin(), m_OtherMaterials.end(),
	                   [&inMaterial](const MaterialHolder& inHolder) { return inHolder.m_Material == inMaterial; });
}

void CloakingDevice::CollectMaterials()
{
	for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>())
	{
		std::vector<std::shared_ptr<engine::Material>> coats = renderer->SharedMaterials();
		// A last material with _Visibility means that the coat is already there, so repeated calls
		// don't stack coats. A renderer without materials gets none.
		const bool isCoated = coats.empty() || (coats.back() != nullptr && coats.back()->HasProperty(VISIBILITY));
		if (m_CloakingMaterial != nullptr && !isCoated)
		{
			coats.push_back(m_CloakingMaterial);
			renderer->SetSharedMaterials(std::move(coats));
			// Fetched after the coat is set, so that the shimmer changes this renderer's own
			// instance. Being listed here also keeps it out of the two lists below.
			m_FlashMaterials.push_back(renderer->MaterialInstances().back());
		}
		for (const std::shared_ptr<engine::Material>& material : renderer->MaterialInstances())
		{
			if (material == nullptr || Knows(material))
			{
				continue;
			}
			// The cutoff is tested first: a material with both _Cutoff and _Color dissolves and
			// keeps its alpha. One with neither is left alone.
			if (material->HasProperty(CUTOFF))
			{
				m_CloakMaterials.push_back(material);
			}
			else if (material->HasProperty(COLOR) && !material->HasProperty(VISIBILITY))
			{
				m_OtherMaterials.push_back({material, material->GetColor(COLOR).A});
			}
		}
	}
	if (m_CloakMaterials.empty())
	{
		return;
	}
	const engine::Material& first = *m_CloakMaterials.front();
	// Runs once if no queue was configured. A first material with queue 2000 gives 2000 for
	// visible and 2050 for cloaked.
	if (m_RenderQueueVisible == 0)
	{
		m_RenderQueueVisible = first.RenderQueue();
		m_RenderQueueCloaked = m_RenderQueueVisible + CLOAKED_QUEUE_ADD;
	}
	m_OriginalCutoffTexture = first.GetTexture(CUTOFF_MAP);
	m_OriginalCutoffColor = first.GetColor(CUTOFF_EDGE_GLOW);
}

void CloakingDevice::PrepareMaterials()
{
	for (const std::shared_ptr<engine::Material>& material : m_CloakMaterials)
	{
		// The setup comes first, so that the map and glow of the first dissolving material are
		// what remains on all of them.
		DissolvingUtilities::SetupMaterial(*material, false);
		material->SetTexture(CUTOFF_MAP, m_OriginalCutoffTexture);
		material->SetColor(CUTOFF_EDGE_GLOW, m_OriginalCutoffColor);
	}
}

void CloakingDevice::HandleStarted()
{
	m_IsInitialized = true;
	m_RootCloakingDevice = RootTransform ? RootTransform->GetComponent<CloakingDevice>() : nullptr;
	RegisterWithRoot();
}

void CloakingDevice::RegisterWithRoot()
{
	if (m_IsInitialized && !m_IsRegistered && m_RootCloakingDevice)
	{
		m_IsRegistered = true;
		m_RootCloakingDevice->OnStateChanged.Add(this, &CloakingDevice::HandleRootState);
		// The root may have changed state before this device began to listen, so its current state
		// is applied at once.
		HandleRootState(m_RootCloakingDevice->GetState());
	}
}

void CloakingDevice::HandleRootState(State inState)
{
	// A root raises two events for each fade. The second has no effect here, because Turn ignores
	// a state that is already reached or under way.
	inState == State::Off || inState == State::GoingOff ? TurnOff() : TurnOn();
}

void CloakingDevice::UpdateMaterials()
{
	CollectMaterials();
	PrepareMaterials();
	// Forces the render queue to be written again. Otherwise newly collected materials would keep
	// their own queue while the visibility stays on the same side of 0.5.
	m_ActualRenderQueue = 0;
	SetObjectsVisibilityTo(m_ActualVisibilityValue);
}

void CloakingDevice::HandleEnabled()
{
	// Must be set before UpdateMaterials, which applies this value. The object is thus cloaked
	// without a fade.
	m_ActualVisibilityValue = 0.0f;
	UpdateMaterials();
	SetState(State::On);
	StartTask(RandomFlash(++m_TaskID));
	// Does nothing until HandleStarted has looked up the root. After that, it renews the
	// registration that HandleDisabled removed.
	RegisterWithRoot();
	if (m_ObjectStatus)
	{
		Listen(m_ObjectStatus->OnDamageReceived, &CloakingDevice::HandleDamage);
	}
}

void CloakingDevice::HandleDisabled()
{
	if (m_RootCloakingDevice && m_IsRegistered)
	{
		m_RootCloakingDevice->OnStateChanged.Remove(this, &CloakingDevice::HandleRootState);
	}
	m_IsRegistered = false;
}

// --- Fading ---

void CloakingDevice::SetState(State inState)
{
	m_ActualState = inState;
	OnStateChanged(inState);
}

void CloakingDevice::Turn(State inFirst, State inFinal, float inVisibility,
                          const std::shared_ptr<engine::AudioClip>& inSound)
{
	// A repeated call in the same direction is ignored, while the opposite one interrupts a
	// running fade and continues from the visibility reached so far.
	if (m_ActualState == inFirst || m_ActualState == inFinal || !Holder().IsActive())
	{
		return;
	}
	UpdateMaterials();
	SetState(inFirst);
	if (m_AudioSource)
	{
		m_AudioSource->SetClip(inSound);
		m_AudioSource->Play();
	}
	StartTask(VisibilityTo(inVisibility, inFinal, ++m_TaskID));
}

engine::Task CloakingDevice::VisibilityTo(float inVisibility, State inFinal, int inTaskID)
{
	const double start = engine::Time::Now();
	const float from = m_ActualVisibilityValue;
	for (float passed = 0.0f; passed <= 1.0f && m_ActualVisibilityValue != inVisibility;)
	{
		// With a duration of 2 seconds, passed is 0.25 after half a second, and a fade from 1 to 0
		// stands at 0.75. A duration of 0 gives 2, which ends the loop without waiting a frame.
		passed = m_Duration > 0.0f ? static_cast<float>(engine::Time::Now() - start) / m_Duration : 2.0f;
		const float visibility = engine::Lerp(from, inVisibility, passed);
		SetObjectsVisibilityTo(visibility);
		SetFlashCloakVisibility(visibility);
		if (passed <= 1.0f)
		{
			co_await engine::NextFrame();
		}
		// A newer fade took over during the wait. Leaving here keeps this one from setting its
		// final state.
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
	}
	// Sets the exact target, as the last step of the loop can lie past the end.
	SetObjectsVisibilityTo(inVisibility);
	SetFlashCloakVisibility(inVisibility);
	SetState(inFinal);
	// Listeners called by SetState may already have started another fade, so the number is checked
	// again.
	if (inFinal == State::On && inTaskID == m_TaskID)
	{
		StartTask(RandomFlash(inTaskID));
	}
}

void CloakingDevice::SetObjectsVisibilityTo(float inVisibility)
{
	const int queue = IsVisible(inVisibility) ? m_RenderQueueVisible : m_RenderQueueCloaked;
	for (const std::shared_ptr<engine::Material>& material : m_CloakMaterials)
	{
		// Runs from 1 when cloaked to -0.2 when visible; a visibility of 0.5 gives 0.4.
		material->SetFloat(CUTOFF, engine::Lerp(CUTOFF_CLOAKED, CUTOFF_VISIBLE, inVisibility));
		if (queue != m_ActualRenderQueue)
		{
			material->SetRenderQueue(queue);
		}
	}
	for (const MaterialHolder& holder : m_OtherMaterials)
	{
		engine::Color color = holder.m_Material->GetColor(COLOR);
		// Scales the stored alpha and not the current one, so repeated calls don't add up. An
		// original alpha of 0.8 at visibility 0.5 gives 0.4.
		color.A = holder.m_OriginalAlpha * inVisibility;
		holder.m_Material->SetColor(COLOR, color);
	}
	for (const LightHolder& holder : m_Lights)
	{
		if (holder.m_Light)
		{
			holder.m_Light->SetIntensity(holder.m_OriginalIntensity * inVisibility);
		}
	}
	m_ActualVisibilityValue = inVisibility;
	m_ActualRenderQueue = queue;
}

// --- Shimmer ---

void CloakingDevice::SetFlashCloakVisibility(float inVisibility)
{
	for (const std::shared_ptr<engine::Material>& material : m_FlashMaterials)
	{
		material->SetFloat(VISIBILITY, inVisibility);
	}
}

engine::Task CloakingDevice::RandomFlash(int inTaskID)
{
	co_await engine::Seconds(FIRST_FLASH_AFTER);
	while (inTaskID == m_TaskID)
	{
		// Includes objects attached while cloaked, such as a new weapon, in the cloak and the
		// shimmer.
		UpdateMaterials();
		const double start = engine::Time::Now();
		for (float passed = 0.0f; passed <= 1.0f && inTaskID == m_TaskID;)
		{
			passed = static_cast<float>(engine::Time::Now() - start) / CLOAK_FLASH_SECONDS;
			// Each flash starts at 1 and falls to 0 in half a second; after 0.1 seconds it is at
			// 0.8.
			SetFlashCloakVisibility(engine::Lerp(1.0f, 0.0f, passed));
			co_await engine::NextFrame();
		}
		co_await engine::Seconds(Random::Range(1.0f, 2.0f));
	}
}

void CloakingDevice::HandleDamage(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool)
{
	if (m_ActualState == State::On)
	{
		// Passes the current number without raising it, so the random shimmer goes on.
		StartTask(QuickFlash(m_TaskID));
	}
}

engine::Task CloakingDevice::QuickFlash(int inTaskID)
{
	SetFlashCloakVisibility(Random::Range(0.3f, 0.7f));
	co_await engine::Seconds(QUICK_FLASH_SECONDS);
	// If a fade began during the flash, it now controls this value, and writing 0 would disturb
	// it.
	if (inTaskID == m_TaskID)
	{
		SetFlashCloakVisibility(0.0f);
	}
}
