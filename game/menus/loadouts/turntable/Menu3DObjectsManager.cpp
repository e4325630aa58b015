#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/menus/loadouts/builds/UiLoadoutBuildConfig.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"

#include <cmath>

using engine::Ref;
using engine::SceneObject;
using engine::Tween;
using engine::TweenEnd;
using engine::Vector3;

namespace
{

const engine::Registration<Menu3DObjectsManager> MENU_3D_OBJECTS_MANAGER_REGISTRATION("Menu3DObjectsManager");

constexpr double PROFILE_IN_SECONDS = 0.5;
constexpr double TURNTABLE_IN_SECONDS = 0.7;
constexpr double OUT_SECONDS = 1.0;
constexpr double TURN_SECONDS = 0.5;
constexpr float DRAG_RANGE = 150.0f; // degrees per half screen, so that characters can be seen from behind

float YawOf(const SceneObject& inObject)
{
	return inObject.LocalEuler().Y;
}

void TurnTo(SceneObject& outRoot, float inYaw, double inSeconds)
{
	const Vector3 angles = outRoot.LocalEuler();
	Tween::RotateTo(outRoot, engine::Quaternion::FromEuler(angles.X, inYaw, angles.Z), inSeconds);
}

} // namespace

void Menu3DObjectsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("HeisterRoot", &Menu3DObjectsManager::HeisterRoot);
	outType.Field("CopRoot", &Menu3DObjectsManager::CopRoot);
	outType.Field("MainMenuRoot", &Menu3DObjectsManager::MainMenuRoot);
	outType.Field("MainMenuHide", &Menu3DObjectsManager::MainMenuHide);
	outType.Field("MainMenuShow", &Menu3DObjectsManager::MainMenuShow);
	outType.Field("LoadoutRoot", &Menu3DObjectsManager::LoadoutRoot);
	outType.Field("LoadoutRootHeister", &Menu3DObjectsManager::LoadoutRootHeister);
	outType.Field("LoadoutRootCop", &Menu3DObjectsManager::LoadoutRootCop);
	outType.Field("LoadoutHide", &Menu3DObjectsManager::LoadoutHide);
	outType.Field("LoadoutShow", &Menu3DObjectsManager::LoadoutShow);
	outType.Field("LoaodutBuildRoot", &Menu3DObjectsManager::LoaodutBuildRoot);
	outType.Field("LoaodutBuildShow", &Menu3DObjectsManager::LoaodutBuildShow);
	outType.Field("LoaodutBuildHide", &Menu3DObjectsManager::LoaodutBuildHide);
	outType.Field("ConfigShow", &Menu3DObjectsManager::ConfigShow);
	outType.Field("ZoomShow", &Menu3DObjectsManager::ZoomShow);
	outType.Field("PoseShow", &Menu3DObjectsManager::PoseShow);
	outType.Field("RotationAngle", &Menu3DObjectsManager::RotationAngle);
	outType.Operation("PlayerProfileEnter", &Menu3DObjectsManager::PlayerProfileEnter);
	outType.Operation("PlayerProfileExit", &Menu3DObjectsManager::PlayerProfileExit);
	outType.Operation("LoadoutEnter", &Menu3DObjectsManager::LoadoutEnter);
	outType.Operation("ShowRandomLoadout", &Menu3DObjectsManager::ShowRandomLoadout);
	outType.Operation("LoadoutExit", &Menu3DObjectsManager::LoadoutExit);
}

void Menu3DObjectsManager::HandleCreated()
{
	MainMenuRoot->SetLocalPosition(MainMenuHide->LocalPosition());
	LoadoutRoot->SetLocalPosition(LoadoutHide->LocalPosition());
	LoaodutBuildRoot->SetPosition(LoaodutBuildHide->Position());
}

LoadoutData Menu3DObjectsManager::GetRandomLoadout(Group inItemGroup)
{
	const Group random = engine::Random::Value() < 0.5f ? Group::Heister : Group::Cop;
	const Group wanted = inItemGroup == Group::Both ? random : inItemGroup;
	std::vector<LoadoutBuildData> builds;
	for (const auto& [character, build] : PfPlayerData::LoadoutBuilds)
	{
		const TokenDataPtr* token = PfGameData::TokensData.Find(character);
		if (token != nullptr && (*token)->Group == wanted)
		{
			builds.push_back(build);
		}
	}
	// Without a stored build, use the default one of the first character.
	for (const auto& [character, token] : PfGameData::TokensData)
	{
		if (builds.empty() && token->Category == Category::Character && token->Group == wanted)
		{
			builds.push_back(UiLoadoutBuildConfig::GetDefaultCharacterBuild(character));
		}
	}
	LoadoutData loadout;
	if (!builds.empty())
	{
		const int place = engine::Random::Range(0, static_cast<int>(builds.size()));
		PfPlayerData::ConvertBuildDataIntoLoadoutData(builds[static_cast<std::size_t>(place)], loadout);
	}
	return loadout;
}

// --- Sliding ---

void Menu3DObjectsManager::SlideIn(SceneObject& outRoot, const Vector3& inToPosition, double inSeconds,
                                   std::function<void()> inCallback)
{
	const Ref<SceneObject> root = outRoot;
	Tween::MoveTo(outRoot, inToPosition, inSeconds).OnCompleted([this, root, inCallback] {
		// The player may have left this stage while its character was loading. Dragging would stop the next one midway.
		if (root->IsActive())
		{
			_allowDrag = true;
		}
		if (inCallback)
		{
			inCallback();
		}
	});
}

void Menu3DObjectsManager::SlideOut(SceneObject& outRoot, const Vector3& inToPosition, double inSeconds)
{
	const Ref<SceneObject> root = outRoot;
	Tween::MoveTo(outRoot, inToPosition, inSeconds).OnCompleted([root] { root->SetActive(false); });
}

// --- The stage of the profile ---

void Menu3DObjectsManager::PlayerProfileEnter()
{
	if (m_IsShownInProfile)
	{
		return;
	}
	_allowDrag = false;
	Tween::StopAll(*MainMenuRoot);
	TurnTo(*MainMenuRoot, 0.0f, 0.0); // the player may have left before it had turned back after a drag
	MainMenuRoot->SetActive(true);
	m_IsShownInProfile = true;
	++m_TaskID;
	StartTask(LoadProfileCharacters(m_TaskID));
}

engine::Task Menu3DObjectsManager::LoadProfileCharacters(int inTaskID)
{
	const LoadoutData cop = GetRandomLoadout(Group::Cop);
	const LoadoutData heister = GetRandomLoadout(Group::Heister);
	co_await LoadFullCharacterMain(_copMenu, cop, HeisterRoot, CopRoot);
	if (m_TaskID != inTaskID)
	{
		co_return;
	}
	co_await LoadFullCharacterMain(_heisterMenu, heister, HeisterRoot, CopRoot);
	// The player may have left the profile meanwhile.
	if (m_TaskID == inTaskID && m_IsShownInProfile)
	{
		SlideIn(*MainMenuRoot, MainMenuShow->LocalPosition(), PROFILE_IN_SECONDS);
	}
}

void Menu3DObjectsManager::PlayerProfileExit()
{
	m_IsShownInProfile = false;
	_allowDrag = false;
	Tween::StopAll(*MainMenuRoot);
	SlideOut(*MainMenuRoot, MainMenuHide->LocalPosition(), OUT_SECONDS);
}

// --- The turntable ---

void Menu3DObjectsManager::LoadoutEnter()
{
	_allowDrag = false;
	Tween::StopAll(*LoadoutRoot, TweenEnd::Complete);
	LoadoutRoot->SetActive(true);
	SlideIn(*LoadoutRoot, LoadoutShow->LocalPosition(), TURNTABLE_IN_SECONDS);
}

void Menu3DObjectsManager::ShowRandomLoadout()
{
	LoadoutEnter();
	const LoadoutData heister = GetRandomLoadout(Group::Heister);
	const LoadoutData cop = GetRandomLoadout(Group::Cop);
	StartTask(LoadFullCharacterMain(_heisterLoadout, heister, LoadoutRootHeister, LoadoutRootCop));
	StartTask(LoadFullCharacterMain(_copLoadout, cop, LoadoutRootHeister, LoadoutRootCop));
	if (engine::Random::Value() >= 0.5f)
	{
		TurnTurntable(YawOf(*LoadoutRoot), 0.0);
	}
}

void Menu3DObjectsManager::LoadoutExit()
{
	_allowDrag = false;
	Tween::StopAll(*LoadoutRoot, TweenEnd::Complete);
	_allowDrag = false; // the completed animation has allowed it again
	SlideOut(*LoadoutRoot, LoadoutHide->LocalPosition(), OUT_SECONDS);
}

void Menu3DObjectsManager::TurnTurntable(float inYaw, double inSeconds)
{
	const float toCop = std::abs(engine::DeltaAngle(RotationAngle, inYaw));
	const float toHeister = std::abs(engine::DeltaAngle(0.0f, inYaw));
	TurnTo(*LoadoutRoot, toCop >= toHeister ? RotationAngle : 0.0f, inSeconds);
}

void Menu3DObjectsManager::Click(bool inForceRun)
{
	if ((inForceRun || !Tween::IsAnyAlive(*LoadoutRoot)) && LoadoutRoot->IsActive())
	{
		TurnTurntable(YawOf(*LoadoutRoot), TURN_SECONDS);
	}
}

void Menu3DObjectsManager::SelectGroupLoadout(int inIsHeister)
{
	const float yaw = YawOf(*LoadoutRoot);
	const float toCop = std::abs(engine::DeltaAngle(RotationAngle, yaw));
	const float toHeister = std::abs(engine::DeltaAngle(0.0f, yaw));
	if (inIsHeister == 1 ? toCop < toHeister : toCop > toHeister)
	{
		Click(true);
	}
}

// --- The edited build ---

void Menu3DObjectsManager::CharacterShow(const LoadoutData& inLoadout, const Vector3& inToPosition, float inTime,
                                         bool inDoMove, int inPoseId)
{
	_allowDrag = false;
	Tween::StopAll(*LoaodutBuildRoot, TweenEnd::Complete);
	LoaodutBuildRoot->SetActive(true);
	StartTask(ShowCharacter(inLoadout, inToPosition, inTime, inDoMove, GetCharacterPose(inPoseId)));
}

engine::Task Menu3DObjectsManager::ShowCharacter(LoadoutData inLoadout, Vector3 inToPosition, float inTime,
                                                 bool inDoMove, int inPose)
{
	++_charLoading;
	co_await LoadFullCharacterBuild(_heisterLoadout, inLoadout, LoaodutBuildRoot, inPose);
	--_charLoading;
	if (inDoMove)
	{
		Tween::StopAll(*LoaodutBuildRoot, TweenEnd::Complete);
		SlideIn(*LoaodutBuildRoot, inToPosition, inTime);
	}
}

void Menu3DObjectsManager::CharacterMove(float inDuration, const Vector3& inToPosition,
                                         std::function<void()> inCallback)
{
	_allowDrag = false;
	StartTask(MoveCharacter(inDuration, inToPosition, std::move(inCallback)));
}

engine::Task Menu3DObjectsManager::MoveCharacter(float inDuration, Vector3 inToPosition,
                                                 std::function<void()> inCallback)
{
	while (_charLoading > 0)
	{
		co_await engine::NextFrame();
	}
	Tween::StopAll(*LoaodutBuildRoot, TweenEnd::Complete);
	SlideIn(*LoaodutBuildRoot, inToPosition, inDuration, std::move(inCallback));
}

void Menu3DObjectsManager::CharacterHide(float inDuration, const Vector3& inToPosition)
{
	_allowDrag = false;
	SlideOut(*LoaodutBuildRoot, inToPosition, inDuration);
}

void Menu3DObjectsManager::ShowPose(int inPose)
{
	SceneObject* character = _heisterLoadout->Character.Get();
	if (auto* animator = character != nullptr ? character->GetComponentInChildren<engine::Animator>() : nullptr)
	{
		animator->SetInteger(MenuModelParts::MENU_IDLE, inPose);
		UpdateSecondaryVisibility(*_heisterLoadout, inPose);
	}
}

void Menu3DObjectsManager::UpdateSecondaryVisibility(const SideHolder& inCharacter, int inPose)
{
	if (inCharacter.Secondary)
	{
		inCharacter.Secondary->SetActive(inPose < FIRST_OWNED_POSE);
	}
}

void Menu3DObjectsManager::SetDefaultPose()
{
	ShowPose(DEFAULT_POSE);
}

void Menu3DObjectsManager::ChangeCurrentPose(int inId)
{
	ShowPose(GetCharacterPose(inId));
}

void Menu3DObjectsManager::ChangeArmorSkin(const std::string& inCharId, int inSkinId)
{
	const TokenDataPtr* token = PfGameData::TokensData.Find(inCharId);
	SceneObject* armour = _heisterLoadout->Armour.Get();
	if (token == nullptr || armour == nullptr)
	{
		return;
	}
	const std::string path =
	    EquipSkin::WeaponsSkins +
	    MenuModelParts::ArmourName("BallisticVest", !(*token)->IsFemale, (*token)->Group != Group::Heister) + "_" +
	    std::to_string(inSkinId);
	const std::shared_ptr<engine::Material> material = engine::Resources::Load<engine::Material>(path);
	if (material == nullptr)
	{
		engine::Log::Error("material == null on path: " + path);
		return;
	}
	if (auto* renderer = armour->GetComponentInChildren<engine::SkinnedRenderer>())
	{
		renderer->SetSharedMaterial(material);
	}
}

// --- Dragging ---

SceneObject* Menu3DObjectsManager::RootOf(ObjectDragType inType) const
{
	switch (inType)
	{
	case ObjectDragType::PlayerProfile:
		return MainMenuRoot.Get();
	case ObjectDragType::Loadouts:
		return LoadoutRoot.Get();
	case ObjectDragType::CharBuild:
		return LoaodutBuildRoot.Get();
	default:
		return nullptr;
	}
}

void Menu3DObjectsManager::StartDrag(ObjectDragType inType)
{
	if (const SceneObject* root = RootOf(inType))
	{
		_startDragAngle = YawOf(*root);
	}
}

void Menu3DObjectsManager::Drag(ObjectDragType inType, float inNewDeltaAngle)
{
	SceneObject* root = RootOf(inType);
	if (!_allowDrag || root == nullptr)
	{
		return;
	}
	for (const Ref<SceneObject>& stage : {LoadoutRoot, LoaodutBuildRoot, MainMenuRoot})
	{
		Tween::StopAll(*stage);
	}
	const Vector3 angles = root->LocalEuler();
	const float range = inType == ObjectDragType::Loadouts ? RotationAngle : DRAG_RANGE;
	root->SetLocalEuler({angles.X, _startDragAngle + range * inNewDeltaAngle, angles.Z});
}

void Menu3DObjectsManager::FinishDrag(ObjectDragType inType)
{
	SceneObject* root = RootOf(inType);
	if (root == nullptr)
	{
		return;
	}
	const float yaw = YawOf(*root);
	const bool isNearerToCop =
	    std::abs(engine::DeltaAngle(RotationAngle, yaw)) <= std::abs(engine::DeltaAngle(0.0f, yaw));
	TurnTo(*root, inType == ObjectDragType::Loadouts && isNearerToCop ? RotationAngle : 0.0f, TURN_SECONDS);
}
