#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/maths/Shapes.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/backend/player/PlayerRecords.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/core/scene/ScreenResolutionUtils.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"

#include <algorithm>
#include <cmath>

using engine::Ref;
using engine::SceneObject;
using engine::Tween;
using engine::TweenEnd;
using engine::Vector3;

namespace
{

const engine::Registration<Menu3DItemsManager> MENU_3D_ITEMS_MANAGER_REGISTRATION("Menu3DItemsManager");
const engine::Registration<BulldozerMenuAbilityFixScript>
    BULLDOZER_MENU_ABILITY_FIX_SCRIPT_REGISTRATION("BulldozerMenuAbilityFixScript");

constexpr float WIDE_SCREEN_DISTANCE = 0.9f;
constexpr float MAX_TILT = 40.0f;
constexpr float AUTO_ROTATION_SPEED = 5.0f; // degrees per second
constexpr float MAX_HELD_LENGTH = 1.9f;     // maximum displayed length, in metres
constexpr double SECONDS_TO_SETTLE = 0.2;
constexpr double HALF_TURN_SECONDS = 0.5;
const Vector3 BESIDE_THE_OTHER(0.1f, 0.0f, 0.2f);

bool IsPerson(Category inCategory)
{
	return inCategory == Category::Armor || inCategory == Category::Character;
}

bool IsHeld(Category inCategory)
{
	return inCategory == Category::Primary || inCategory == Category::Secondary || inCategory == Category::Throw;
}

// Shows held items from the side.
float FacingOf(Category inCategory)
{
	return IsHeld(inCategory) ? 90.0f : 0.0f;
}

// Long weapons are scaled down to fit.
float ScaleOf(const SceneObject& inModel, const TokenData& inItem)
{
	const float scale = GlobalAssets::GetItemScale(inItem);
	const auto* held = IsHeld(inItem.Category) ? inModel.GetComponentInChildren<engine::MeshRenderer>() : nullptr;
	return held != nullptr && held->Mesh() != nullptr
	           ? std::min(scale, MAX_HELD_LENGTH / held->Mesh()->Bounds().Size().Z)
	           : scale;
}

// Returns the card of that name, or else the first character of that side. Returns nullptr if there is neither.
TokenDataPtr FindWearer(const char* inCard, Group inGroup)
{
	if (const TokenDataPtr* token = PfGameData::TokensData.Find(inCard))
	{
		return *token;
	}
	for (const auto& [card, token] : PfGameData::TokensData)
	{
		if (token->Category == Category::Character && token->Group == inGroup)
		{
			return token;
		}
	}
	return nullptr;
}

void DestroyModels(Menu3DItemsManager::SideHolder& outHolder)
{
	for (Ref<SceneObject>* model : {&outHolder.m_Character, &outHolder.m_Item})
	{
		if (*model)
		{
			(*model)->Destroy();
		}
		*model = nullptr;
	}
}

void ShowUnarmed(SceneObject& outCharacter, bool inIsFemale)
{
	if (auto* animator = outCharacter.GetComponentInChildren<engine::Animator>())
	{
		animator->SetInteger(MenuModelParts::WEAPON_ID, static_cast<int>(WeaponDefs::WeaponID::Hands));
		animator->SetBool(MenuModelParts::IS_FEMALE, inIsFemale);
		animator->SetInteger(MenuModelParts::MENU_IDLE, engine::Random::Range(1, 4));
	}
}

} // namespace

// RAII lock: while one preview loads, the next one waits. Leaving the screen releases the lock early.
class PreviewLoad
{
public:
	PreviewLoad(std::shared_ptr<Menu3DItemsManager::SideHolder> outHolder, int inId)
	    : m_Holder(std::move(outHolder)), m_Id(inId)
	{
		m_Holder->m_IsLoading = m_Id;
	}
	~PreviewLoad()
	{
		if (m_Holder->m_IsLoading == m_Id)
		{
			m_Holder->m_IsLoading = 0;
		}
	}
	PreviewLoad(const PreviewLoad&) = delete;
	PreviewLoad& operator=(const PreviewLoad&) = delete;

private:
	std::shared_ptr<Menu3DItemsManager::SideHolder> m_Holder;
	int m_Id;
};

void Menu3DItemsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ItemRoot", &Menu3DItemsManager::m_ItemRoot);
	outType.Field("m_ItemHide", &Menu3DItemsManager::m_ItemHide);
	outType.Field("m_ItemShow", &Menu3DItemsManager::m_ItemShow);
	outType.Field("BuildItemHide", &Menu3DItemsManager::BuildItemHide);
	outType.Field("BuildItemShow", &Menu3DItemsManager::BuildItemShow);
	outType.Field("ConfigShow", &Menu3DItemsManager::ConfigShow);
	outType.Field("ZoomShow", &Menu3DItemsManager::ZoomShow);
	outType.Field("RotationAngle", &Menu3DItemsManager::RotationAngle);
}

void Menu3DItemsManager::HandleCreated()
{
	if (ScreenResolutionUtils::IsSuperWide())
	{
		for (const Ref<SceneObject>& place : {m_ItemRoot, m_ItemHide, m_ItemShow})
		{
			place->SetLocalPosition(place->LocalPosition() - Vector3(0.0f, 0.0f, WIDE_SCREEN_DISTANCE));
		}
	}
	m_ItemRoot->SetLocalPosition(m_ItemHide->LocalPosition());
}

// --- Loading ---

void Menu3DItemsManager::SetPreviewItem(TokenDataPtr inItem, const SelectedLoadoutItem* inLoadoutItem, int inSkinId,
                                        bool inOverrideScale)
{
	_itemToken = inItem;
	m_IsOfBuild = inLoadoutItem != nullptr;
	++_taskId;
	StartTask(LoadPreviewItem(inItem, _taskId, inSkinId, inOverrideScale));
	const std::string card = inItem->Token != nullptr ? inItem->Token->ItemId : std::string();
	const bool onlyTurns = std::find(_onlyYaxisItems.begin(), _onlyYaxisItems.end(), card) != _onlyYaxisItems.end();
	AllowVerticalDrag = !onlyTurns && !IsPerson(inItem->Category);
	_allowLevitation = !IsPerson(inItem->Category);
}

engine::Task Menu3DItemsManager::LoadPreviewItem(TokenDataPtr inItem, int inId, int inSkin, bool inOverrideScale)
{
	while (_itemsHolder->m_IsLoading != 0)
	{
		co_await engine::NextFrame();
	}
	if (_taskId != inId)
	{
		co_return;
	}
	const PreviewLoad load(_itemsHolder, inId);
	DestroyModels(*_itemsHolder);
	DestroyModels(*_secondArmorHolder);
	if (inItem->Category == Category::Armor)
	{
		const TokenDataPtr front = FindWearer("Cop1", Group::Cop);
		const TokenDataPtr back = FindWearer("Heister1", Group::Heister);
		if (!m_IsOfBuild && back != nullptr)
		{
			co_await LoadArmoredCharacter(_secondArmorHolder, inItem, back, inId, 0);
		}
		if (front != nullptr && _taskId == inId)
		{
			co_await LoadArmoredCharacter(_itemsHolder, inItem, front, inId, inSkin);
		}
		if (_taskId != inId)
		{
			co_return;
		}
		if (SceneObject* character = _itemsHolder->m_Character.Get())
		{
			PositionItem(*character, *inItem, inOverrideScale);
			if (SceneObject* other = _secondArmorHolder->m_Character.Get())
			{
				const Vector3 middle = character->LocalPosition();
				character->SetLocalPosition(middle + BESIDE_THE_OTHER);
				other->SetLocalPosition(middle - BESIDE_THE_OTHER);
				other->SetLocalEuler({0.0f, 180.0f, 0.0f});
			}
		}
	}
	else
	{
		const Ref<SceneObject> model = co_await LoadItem(inItem, inItem, inId, inSkin);
		if (!model)
		{
			co_return;
		}
		if (_taskId != inId)
		{
			model->Destroy();
			co_return;
		}
		_itemsHolder->m_Item = model;
		if (inItem->Category == Category::Character)
		{
			ShowUnarmed(*model, inItem->IsFemale);
		}
		PositionItem(*model, *inItem, inOverrideScale);
		const ScopedHide hidden(model);
		co_await MenuModelParts::WaitForResources(model);
	}
	engine::Resources::UnloadUnused();
}

engine::Task Menu3DItemsManager::LoadArmoredCharacter(std::shared_ptr<SideHolder> outHolder, TokenDataPtr inArmour,
                                                      TokenDataPtr inWearer, int inId, int inSkin)
{
	const Ref<SceneObject> character = co_await LoadItem(inWearer, inWearer, inId, 0);
	if (!character)
	{
		co_return;
	}
	outHolder->m_Character = character;
	ShowUnarmed(*character, inWearer->IsFemale);
	const ScopedHide hidden(character);
	const Ref<SceneObject> armour = co_await LoadItem(inArmour, inWearer, inId, inSkin);
	if (armour && character)
	{
		outHolder->m_Item = MenuModelParts::AttachArmour(*armour, *character);
		co_await MenuModelParts::WaitForResources(character);
	}
}

engine::TaskOf<Ref<SceneObject>> Menu3DItemsManager::LoadItem(TokenDataPtr inItem, TokenDataPtr inWearer, int inId,
                                                              int inSkin)
{
	if (inItem->Category == Category::Armor && MenuModelParts::IsNoArmour(inItem->ItemID))
	{
		co_return nullptr;
	}
	const auto [folder, name] = MenuModelParts::ModelOf(*inItem, *inWearer);
	const engine::Template model = co_await MenuModelParts::Read(folder, name);
	if (!model || _taskId != inId)
	{
		co_return nullptr;
	}
	SceneObject* made = model.Instantiate(m_ItemRoot.Get());
	made->SetName(name);
	MenuModelParts::ForceSetLODto0(*made);
	made->SetActive(true);
	if (MenuModelParts::HasSkins(inItem->Category))
	{
		EquipSkin::SetSkinMaterial(made, inSkin);
	}
	co_return made;
}

void Menu3DItemsManager::PositionItem(SceneObject& outModel, const TokenData& inItem, bool inOverrideScale)
{
	const std::vector<engine::Renderer*> renderers = outModel.GetComponentsInChildren<engine::Renderer>();
	if (!renderers.empty())
	{
		engine::Bounds bounds{renderers.front()->Holder().Position(), {}};
		for (const engine::Renderer* renderer : renderers)
		{
			bounds.Encapsulate(renderer->Bounds());
		}
		const float part = inItem.Category == Category::Character ? 1.05f : 1.0f;
		outModel.SetPosition(outModel.Position() + (outModel.Position() - bounds.Center) * part);
	}
	if (!inOverrideScale)
	{
		ForceLocalScale(ScaleOf(outModel, inItem));
	}
	ForceLocalRotation(FacingOf(inItem.Category));
}

void Menu3DItemsManager::SetSkin(const TokenData& inItem, int inSkinId)
{
	const Ref<SceneObject>& model = _itemsHolder->m_Item;
	if (model && MenuModelParts::HasSkins(inItem.Category))
	{
		StartTask(ChangeSkin(model, inSkinId));
	}
}

engine::Task Menu3DItemsManager::ChangeSkin(Ref<SceneObject> outModel, int inSkinId)
{
	const ScopedHide hidden(outModel);
	EquipSkin::SetSkinMaterial(outModel.Get(), inSkinId);
	co_await MenuModelParts::WaitForResources(outModel);
}

void Menu3DItemsManager::ForceLocalScale(float inScale)
{
	m_ItemRoot->SetLocalScale({inScale, inScale, inScale});
}

void Menu3DItemsManager::ForceLocalRotation(float inAngle)
{
	m_ItemRoot->SetLocalEuler({0.0f, inAngle, 0.0f});
}

// --- Entering and leaving ---

void Menu3DItemsManager::StopMoving()
{
	// Before the flags, which the completion of an animation sets again.
	Tween::StopAll(*m_ItemRoot, TweenEnd::Complete);
	_allowDrag = false;
	_autoRotating = false;
	_levitating = false;
}

void Menu3DItemsManager::ItemPreviewEnter(const Vector3& inFrom, const Vector3& inTo, float inTime)
{
	StopMoving();
	m_ItemRoot->SetLocalPosition(inFrom);
	m_ItemRoot->SetActive(true);
	Tween::MoveTo(*m_ItemRoot, inTo, inTime).OnCompleted([this] {
		_allowDrag = true;
		_autoRotating = true;
		_levitating = _allowLevitation;
		_levitationStar = m_ItemRoot->LocalPosition();
	});
}

void Menu3DItemsManager::ItemPreviewExit(float inDuration, bool inIsBuildItem, bool inForceDisable)
{
	_itemsHolder->m_IsLoading = 0;
	StopMoving();
	const SceneObject& place = inIsBuildItem ? *BuildItemHide : *m_ItemHide;
	Tween::MoveTo(*m_ItemRoot, place.LocalPosition(), inDuration).OnCompleted([this, inForceDisable] {
		m_ItemRoot->SetActive(!inForceDisable);
	});
}

// --- Rotation ---

void Menu3DItemsManager::StartDrag()
{
	_startDragAngle = m_ItemRoot->LocalEuler().Y;
	_autoRotating = false;
	isStartFrontSide = m_ItemRoot->Euler().Y <= 180.0f;
}

void Menu3DItemsManager::Drag(float inAngleDeltaY, float inAngleDeltaZ, bool inSwapZandXaxis)
{
	if (!_allowDrag)
	{
		return;
	}
	Tween::StopAll(*m_ItemRoot);
	Vector3 angles = m_ItemRoot->LocalEuler();
	if (AllowVerticalDrag && std::abs(inAngleDeltaZ) <= MAX_TILT)
	{
		if (inSwapZandXaxis || (_itemToken != nullptr && _itemToken->Category == Category::Mask))
		{
			angles.X = -inAngleDeltaZ;
		}
		else
		{
			angles.Z = isStartFrontSide ? inAngleDeltaZ : -inAngleDeltaZ;
		}
	}
	angles.Y = _startDragAngle + RotationAngle * inAngleDeltaY;
	m_ItemRoot->SetLocalEuler(angles);
}

void Menu3DItemsManager::FinishDrag()
{
	const engine::Quaternion upright = engine::Quaternion::FromEuler(0.0f, m_ItemRoot->LocalEuler().Y, 0.0f);
	Tween::RotateTo(*m_ItemRoot, upright, SECONDS_TO_SETTLE);
	_autoRotating = true;
}

void Menu3DItemsManager::Click(bool inForceRun)
{
	if (inForceRun || !Tween::IsAnyAlive(*m_ItemRoot))
	{
		Tween::TurnTo(*m_ItemRoot, m_ItemRoot->LocalEuler() + Vector3(0.0f, 180.0f, 0.0f), HALF_TURN_SECONDS);
	}
}

void Menu3DItemsManager::HandleLateUpdate()
{
	if (_levitating)
	{
		Vector3 place = m_ItemRoot->LocalPosition();
		place.Y = _levitationStar.Y + std::sin(static_cast<float>(engine::Time::Now()) * _freq) * _magnit;
		m_ItemRoot->SetLocalPosition(place);
	}
	if (_autoRotating)
	{
		const Vector3 angles = m_ItemRoot->LocalEuler();
		m_ItemRoot->SetLocalEuler({angles.X, angles.Y - AUTO_ROTATION_SPEED * engine::Time::Delta(), angles.Z});
	}
}

// --- Components on models ---

void BulldozerMenuAbilityFixScript::HandleEnabled()
{
	if (auto* animator = GetComponentInChildren<engine::Animator>())
	{
		animator->SetInteger("Weapon_Type", static_cast<int>(WeaponDefs::WeaponTypeCategory::Rifle));
	}
}
