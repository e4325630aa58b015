/*
 * Builds a character from separately loaded templates: the body comes first, and weapons, mask and
 * armour are requested once it exists, then attached in whatever order they arrive. Each callback
 * first checks that the loader still exists and is enabled. A second body for an ability can
 * replace the first on screen, and both pass hits to the same HumanStatus. A character without a
 * loaded body of its own is hidden by switching off its renderers, which are remembered in
 * m_HiddenRenderers.
 */
#include "game/characters/models/AssetLoader_3pvModel.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Template.h"
#include "engine/render/Renderer.h"
#include "game/characters/animation/HitAnimator.h"
#include "game/characters/appearance/ArmorLinker.h"
#include "game/characters/appearance/ShadowManager.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/CharacterAttachments.h"
#include "game/characters/ragdoll/CollisionMonitor.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/ragdoll/RagdollSwitcher.h"
#include "game/core/messages/EventDispatcher.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/weapons/MuzzleFlash.h"

using engine::SceneObject;
using PlayerDefs::PlayerCharacter;
using Utilities::EventDispatcher;

namespace Fetchwell::AssetLoading::AssetLoaders
{

namespace
{

const engine::Registration<AssetLoader_3pvModel> MODEL_LOADER_REGISTRATION("AssetLoader_3pvModel");

using TemplateHandle = std::shared_ptr<engine::Template>;

void Request(AssetManagerData::AssetType inList, const std::string& inName,
             AssetManager::OnLoadingFinished<engine::Template> inOnLoaded,
             AssetManager::Priority inPriority = AssetManager::Priority::OthersThings)
{
	AssetManager::GetAssetFromResource<engine::Template>(inList, inName, LODDefs::LOD::High, inPriority,
	                                                     std::move(inOnLoaded));
}

void RequestBody(PlayerCharacter inCharacter, AssetManager::OnLoadingFinished<engine::Template> inOnLoaded)
{
	// The asset name is the prefix followed by the enumerator's name, so renaming an enumerator
	// also changes which asset is requested.
	Request(AssetManagerData::AssetType::Characters,
	        PlayerDefs::T3PV_CHARACTER_PREFIX + std::string(engine::EnumName(inCharacter)), std::move(inOnLoaded),
	        AssetManager::Priority::Bodies);
}

// Weapons of the big slot use the primary skin, those of every other slot the secondary one.
// Without a skin list, as for the ability's body, the result is 0.
int SkinOfWeapon(WeaponDefs::WeaponID inWeapon, const std::optional<ClassBuild::Slots>& inSkinIDs)
{
	const bool isBig = WeaponDefs::GetWeaponSlot(inWeapon) == WeaponDefs::WeaponSlot::Big;
	const auto place = isBig ? ClassBuild::LevelIndices::Primary : ClassBuild::LevelIndices::Secondary;
	return inSkinIDs ? (*inSkinIDs)[static_cast<std::size_t>(place)] : 0;
}

} // namespace

void AssetLoader_3pvModel::Load3pvModel(PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
                                        MaskDefs::MaskID inMask, ArmorDefs::ArmorID inArmor,
                                        const ClassBuild::Slots& inSkinIDs, OnPlayerModelLoaded inOnPlayerLoaded,
                                        OnWeaponModelLoaded inOnWeaponLoaded)
{
	// The callback can run long after this call, so it keeps its own copies of the arguments. The
	// reference to itself tells whether the loader still exists, and must be tested before
	// IsEnabled is called.
	const auto onLoaded = [this, self = engine::Ref(this), inCharacter, inWeapons, inMask, inArmor, inSkinIDs,
	                       inOnPlayerLoaded, inOnWeaponLoaded](TemplateHandle inTemplate) {
		if (!self || !IsEnabled() || inTemplate == nullptr)
		{
			return;
		}
		// Must be stored before the equipment is requested: the mask and armour callbacks look up
		// m_Model when they run and drop their piece if it has no Object.
		m_Model = MakeBody(*inTemplate, true);
		SceneObject& model = *m_Model.Object;
		inOnPlayerLoaded(inCharacter, model);
		LoadWeapons(inWeapons, model, inOnWeaponLoaded, inSkinIDs);
		LoadMask(inMask, PlayerDefs::GetIsMaleForCharacter(inCharacter));
		LoadArmor(inArmor, inCharacter, inSkinIDs[static_cast<std::size_t>(ClassBuild::LevelIndices::Armor)]);
		OnPlayerLoaded(model);
		EventDispatcher::DispatchEvents(OnModelLoaded, model);
	};
	RequestBody(inCharacter, onLoaded);
}

void AssetLoader_3pvModel::Load3pvModelAbility(PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
                                               OnWeaponModelLoaded inOnWeaponLoaded)
{
	if (m_AbilityModel.Object)
	{
		return;
	}
	// A character without a loaded body uses the animator and ragdoll controller on its root
	// object. ShowBody needs that controller to switch back from the ability's body.
	if (!m_Model.Object)
	{
		m_Model.Animator = GetComponent<engine::Animator>();
		m_Model.Controller = GetComponent<RagdollController>();
	}
	const auto onLoaded = [this, self = engine::Ref(this), inWeapons, inOnWeaponLoaded](TemplateHandle inTemplate) {
		// The ability may have been used twice while the model was loading.
		if (!self || !IsEnabled() || inTemplate == nullptr || m_AbilityModel.Object)
		{
			return;
		}
		m_AbilityModel = MakeBody(*inTemplate, false);
		// MakeBody leaves the body active, so it has to be hidden here until ShowBody asks for it.
		m_AbilityModel.Object->SetActive(false);
		LoadWeapons(inWeapons, *m_AbilityModel.Object, inOnWeaponLoaded, std::nullopt);
	};
	RequestBody(inCharacter, onLoaded);
}

void AssetLoader_3pvModel::ShowBody(bool inIsOfAbility)
{
	// Requires that MakeBody has run at least once, as that is what sets m_PlayerRootStatus.
	m_PlayerRootStatus->SetRagdollController((inIsOfAbility ? m_AbilityModel : m_Model).Controller);
	ShowPlayerModel(!inIsOfAbility);
	if (m_AbilityModel.Object)
	{
		m_AbilityModel.Object->SetActive(inIsOfAbility);
	}
	const Body& shown = inIsOfAbility ? m_AbilityModel : m_Model;
	OnBodyShown(shown.Object ? *shown.Object : Holder());
}

void AssetLoader_3pvModel::ShowPlayerModel(bool inIsShown)
{
	// One switch is enough for a loaded body. The rest of the method is for characters whose
	// renderers are hidden one by one.
	if (m_Model.Object)
	{
		m_Model.Object->SetActive(inIsShown);
		return;
	}
	// Also runs before hiding. HideOwnRenderers records only enabled renderers, so if the body
	// were hidden twice in a row, clearing the list without this step would forget the first ones
	// and leave them off for good. Renderers destroyed in the meantime are skipped.
	for (const engine::Ref<engine::Renderer>& renderer : m_HiddenRenderers)
	{
		if (renderer)
		{
			renderer->SetEnabled(true);
		}
	}
	m_HiddenRenderers.clear();
	// A projected shadow is updated only when its character is rendered, so that of a hidden character would freeze.
	if (auto* shadow = GetComponent<FX::Shadows::ShadowTarget>())
	{
		shadow->SetEnabled(inIsShown);
	}
	if (!inIsShown)
	{
		HideOwnRenderers(Holder());
	}
}

void AssetLoader_3pvModel::AddToOwnBody(const SceneObject& inPart)
{
	// A piece attached later still has its renderers on, although the rest of the character is
	// already hidden. With a loaded body this isn't needed, because pieces below an inactive
	// object are hidden with it.
	if (!m_Model.Object && m_AbilityModel.Object && m_AbilityModel.Object->IsActive())
	{
		HideOwnRenderers(inPart);
	}
}

void AssetLoader_3pvModel::HideOwnRenderers(const SceneObject& inPart)
{
	for (engine::Renderer* renderer : inPart.GetComponentsInChildren<engine::Renderer>(true))
	{
		// The ability's body is also a child of the holder and would otherwise vanish together
		// with the character. Renderers that are already off are not recorded, so showing the
		// character again doesn't switch them on.
		const bool isOther = m_AbilityModel.Object && renderer->Holder().IsInSubtreeOf(*m_AbilityModel.Object);
		// Muzzle flashes switch themselves off, and must not be switched on again with the rest.
		if (renderer->IsEnabled() && !isOther && renderer->GetComponent<MuzzleFlash>() == nullptr)
		{
			renderer->SetEnabled(false);
			m_HiddenRenderers.emplace_back(renderer);
		}
	}
}

// Both kinds of body are wired to the same status, but only the character's own one registers its
// parts there and becomes the ragdoll at once. The template must contain a RagdollSwitcher and a
// HitAnimator, which are used without a check.
AssetLoader_3pvModel::Body AssetLoader_3pvModel::MakeBody(const engine::Template& inTemplate, bool inIsOwn)
{
	SceneObject* model = inTemplate.Instantiate(&Holder());
	Extensions::LinkAndResetTransform(*model, &Holder());
	m_PlayerRootStatus = GetComponent<HumanStatus>();

	auto& switcher = *model->GetComponent<RagdollSwitcher>();
	switcher.SetRootStatus(m_PlayerRootStatus);
	model->GetComponent<HitAnimator>()->SetHumanStatus(m_PlayerRootStatus);
	const SceneObject* hips = Extensions::GetSceneObjectInChildren(*model, "Hips", false, true);
	if (auto* status = hips != nullptr ? hips->GetComponent<BodyPartStatus>() : nullptr)
	{
		// Damage and pushes to the hips go on to the player's status with the default multiplier
		// of 1.
		status->AddTransferTarget(*m_PlayerRootStatus);
	}
	for (const engine::Ref<CollisionMonitor>& monitor : switcher.CollisionMonitors())
	{
		if (auto* part = monitor ? monitor->GetComponent<BodyPartStatus>() : nullptr)
		{
			// This root is also where SoundParticleBodyMaterial looks for remaining shield points.
			part->SetRootBodyPartStatus(m_PlayerRootStatus);
			if (inIsOwn)
			{
				m_PlayerRootStatus->AddBodyPartStatus(*part);
			}
		}
	}
	Body body;
	body.Object = model;
	body.Controller = model->GetComponent<RagdollController>();
	if (inIsOwn)
	{
		m_PlayerRootStatus->SetRagdollController(body.Controller);
	}
	model->SetActive(true);
	body.Animator = model->GetComponentInChildren<engine::Animator>();
	return body;
}

void AssetLoader_3pvModel::LoadWeapons(const std::vector<WeaponDataHolder>& inWeapons, SceneObject& inModel,
                                       const OnWeaponModelLoaded& inOnWeaponLoaded,
                                       const std::optional<ClassBuild::Slots>& inSkinIDs)
{
	for (const WeaponDataHolder& data : inWeapons)
	{
		const WeaponDefs::WeaponID id = data.m_ID;
		if (id == WeaponDefs::WeaponID::Error)
		{
			continue;
		}
		// The target body is passed in, not read from m_Model, since this method serves both
		// bodies. It is held by reference object because it may be gone when the weapon arrives.
		// The skin is chosen now, while the list is at hand.
		const auto onLoaded = [this, self = engine::Ref(this), id, model = engine::Ref(inModel), inOnWeaponLoaded,
		                       skin = SkinOfWeapon(id, inSkinIDs)](TemplateHandle inTemplate) {
			SceneObject* weapon =
			    self && IsEnabled() && model ? CharacterAttachments::PutWeapon(inTemplate, *model, skin) : nullptr;
			if (weapon != nullptr)
			{
				inOnWeaponLoaded(id, *weapon);
				OnWeaponLoaded(*weapon, id);
				EventDispatcher::DispatchEvents(OnModelLoaded, *weapon);
			}
		};
		try
		{
			// The body of a heavy unit isn't shown without its gun.
			Request(AssetManagerData::AssetType::Weapons, CharacterAttachments::WeaponAsset(id), onLoaded,
			        WeaponDefs::IsHeavyUnitsWeapon(id) ? AssetManager::Priority::Weapons
			                                           : AssetManager::Priority::OthersThings);
		}
		catch (const std::exception& error)
		{
			// The other weapons can still be loaded.
			engine::Log::Error(error.what());
		}
	}
}

void AssetLoader_3pvModel::LoadMask(MaskDefs::MaskID inMask, bool inIsMale)
{
	if (!CharacterAttachments::HasModel(inMask))
	{
		return;
	}
	const auto onLoaded = [this, self = engine::Ref(this), inIsMale](TemplateHandle inTemplate) {
		// Unlike a weapon, the mask goes to whatever body m_Model holds on arrival, never to the
		// ability's.
		SceneObject* mask = self && IsEnabled() && m_Model.Object
		                        ? CharacterAttachments::PutMask(inTemplate, *m_Model.Object, inIsMale)
		                        : nullptr;
		if (mask != nullptr)
		{
			OnMaskLoaded(*mask);
			EventDispatcher::DispatchEvents(OnModelLoaded, *mask);
		}
	};
	Request(AssetManagerData::AssetType::Characters, CharacterAttachments::MaskAsset(inMask), onLoaded);
}

void AssetLoader_3pvModel::LoadArmor(ArmorDefs::ArmorID inArmor, PlayerCharacter inCharacter, int inSkinID)
{
	if (!CharacterAttachments::HasModel(inArmor))
	{
		return;
	}
	const auto onLoaded = [this, self = engine::Ref(this), inSkinID](TemplateHandle inTemplate) {
		// PutArmor only reports success and yields no object, so listeners receive the whole
		// character instead of the new piece.
		if (self && IsEnabled() && m_Model.Object &&
		    CharacterAttachments::PutArmor(inTemplate, m_Model.Object->GetComponent<SkinnedMeshPointer>(),
		                                   *m_Model.Object, inSkinID))
		{
			EventDispatcher::DispatchEvents(OnModelLoaded, Holder());
		}
	};
	// Armour is requested from the weapons list, and its asset depends on the character as well as
	// on the armour.
	Request(AssetManagerData::AssetType::Weapons, CharacterAttachments::ArmorAsset(inArmor, inCharacter), onLoaded);
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
