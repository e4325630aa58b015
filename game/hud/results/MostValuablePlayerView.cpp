#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/core/text/TextBase.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"
#include "game/net/schema/ResultEvents.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/results/MostValuablePlayerItem.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

using engine::SceneObject;
using SpriteLoader::ItemType;

namespace
{

const engine::Registration<MostValuablePlayerLoader>
    MOST_VALUABLE_PLAYER_LOADER_REGISTRATION("MostValuablePlayerLoader");
const engine::Registration<MostValuablePlayerEventListenner>
    MOST_VALUABLE_PLAYER_EVENT_LISTENNER_REGISTRATION("MostValuablePlayerEventListenner");

constexpr double SECONDS_BEFORE_POSE = 1.0; // the model starts in its own pose
constexpr int FIRST_OWN_POSE = 10;
constexpr int PLAIN_POSE = 2;

// Indexed by the slot of a build.
constexpr ItemType ITEM_TYPES[ClassBuild::SLOT_COUNT] = {
    ItemType::Character,       ItemType::Mask,   ItemType::Throwable, ItemType::Armor, ItemType::PrimaryWeapon,
    ItemType::SecondaryWeapon, ItemType::Ability};

void PutOnHud(SceneObject* outObject)
{
	if (outObject != nullptr)
	{
		outObject->SetLayerRecursively(Physics::UI);
	}
}

// Returns the animator of the model, or nullptr if it has none.
engine::Animator* AnimatorOf(const engine::Ref<SceneObject>& inModel)
{
	return inModel ? inModel->GetComponentInChildren<engine::Animator>() : nullptr;
}

} // namespace

// --- Award ---

void MostValuablePlayerEventListenner::PrepareMostValuablePlayers(const MostValuablePlayerToken& inToken)
{
	s_LastReceivedBuilds = std::make_shared<const Players>(inToken.m_CharacterBuilds);
}

void MostValuablePlayerEventListenner::OnEvent(G_MostValuablePlayers& inEvent)
{
	if (const auto* token = dynamic_cast<const MostValuablePlayerToken*>(inEvent.Data().get()))
	{
		PrepareMostValuablePlayers(*token);
	}
}

// --- View ---

void MostValuablePlayerLoader::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RootTransform", &MostValuablePlayerLoader::m_RootTransform);
	outType.Field("m_Transforms", &MostValuablePlayerLoader::m_Transforms);
	outType.Field("m_AchievementItems", &MostValuablePlayerLoader::m_AchievementItems);
}

void MostValuablePlayerLoader::HandleStarted()
{
	StartTask(ShowPlayers());
}

void MostValuablePlayerLoader::OnClientMatchStatsChanged(const TeamStats&, const ClientIndividualStatsHolder&, float)
{
	m_HasTeamStats = true;
	MatchStatsHolderClient::Instance()->OnClientMatchStatsChanged.Remove(
	    this, &MostValuablePlayerLoader::OnClientMatchStatsChanged);
}

engine::Task MostValuablePlayerLoader::ShowPlayers()
{
	if (NetworkingUtilities::IsMultiplayerRunning())
	{
		while (MatchStatsHolderClient::Instance() == nullptr)
		{
			co_await engine::NextFrame();
		}
		MatchStatsHolderClient& stats = *MatchStatsHolderClient::Instance();
		m_HasTeamStats = stats.GetClientGameStats() != nullptr && stats.GetClientGameStats()->size() == 2;
		if (!m_HasTeamStats)
		{
			stats.OnClientMatchStatsChanged.Add(this, &MostValuablePlayerLoader::OnClientMatchStatsChanged);
		}
		while (!m_HasTeamStats)
		{
			co_await engine::NextFrame();
		}
	}
	const auto players = MostValuablePlayerEventListenner::LastReceivedBuilds();
	if (players != nullptr && !players->empty())
	{
		StartTask(LoadCharacters(*players));
	}
}

engine::Task MostValuablePlayerLoader::LoadCharacters(std::vector<Player> inPlayers)
{
	for (std::size_t i = inPlayers.size(); i < m_AchievementItems.size(); ++i)
	{
		m_AchievementItems[i]->Holder().SetActive(false);
	}
	const auto poses = std::make_shared<std::vector<int>>(std::vector{2, 3, 4, 5});
	for (std::size_t i = 0; i < inPlayers.size(); ++i)
	{
		const Player& player = inPlayers[i];
		if (i >= m_AchievementItems.size())
		{
			engine::Log::Warning("Invalid number of builds " + player.m_Name);
			break;
		}
		const AchievementType shown =
		    player.m_AchievementList.empty() ? AchievementType::None : player.m_AchievementList.back();
		m_AchievementItems[i]->SetPlayer(
		    player.m_Name, TextLocalization::TextBase::Get(MostValuablePlayerToken::AchievmentName(shown)),
		    player.m_SpriteIndex);
		co_await LoadItems(player, static_cast<int>(i), poses);
		if (m_CharacterGO)
		{
			Extensions::LinkAndResetTransform(*m_CharacterGO, m_Transforms[i].Get());
			SetTint(*m_CharacterGO, static_cast<int>(i));
		}
	}
}

engine::Task MostValuablePlayerLoader::LoadItems(Player inPlayer, int inPosition,
                                                 std::shared_ptr<std::vector<int>> outPosePool)
{
	m_CharacterGO = nullptr;
	const engine::Ref<MenuModels> models = GetComponent<MenuModels>();
	const auto number = static_cast<std::size_t>(inPosition);
	const engine::Ref<SceneObject> place = number < m_Transforms.size() ? m_Transforms[number] : m_RootTransform;
	const ScopedHide hidden(place);
	const auto character = engine::EnumFromName<PlayerDefs::PlayerCharacter>(inPlayer.m_Build[0]);
	for (std::size_t i = 0; i < inPlayer.m_Build.size() && models && character; ++i)
	{
		const std::string& item = inPlayer.m_Build[i];
		const ItemType type = ITEM_TYPES[i];
		if (item.empty() || type == ItemType::SecondaryWeapon)
		{
			continue;
		}
		const engine::TaskHandle loading =
		    models->StartTask(models->LoadItem(item, type, SpriteLoader::SideFilter::Heister, true, *character, place,
		                                       false, false, inPlayer.m_BuildSkinIDs[i]));
		co_await loading;
		PutOnHud(models->LastLoadedSceneObject());
		if (type == ItemType::Character)
		{
			m_CharacterGO = models->LastLoadedSceneObject();
			// The winner takes the pose of their character's skin.
			StartTask(SetPose(m_CharacterGO, outPosePool, inPosition == 0 ? inPlayer.m_BuildSkinIDs[i] : -1));
		}
		else if (type == ItemType::PrimaryWeapon)
		{
			StartTask(SetWeaponPose(item, m_CharacterGO));
		}
		for (const engine::Ref<SceneObject>& part : *models->LastLoadedSceneObjects())
		{
			PutOnHud(part.Get());
		}
	}
}

engine::Task MostValuablePlayerLoader::SetPose(engine::Ref<SceneObject> inModel,
                                               std::shared_ptr<std::vector<int>> outPosePool, int inPoseId)
{
	co_await engine::Seconds(SECONDS_BEFORE_POSE);
	engine::Animator* animator = AnimatorOf(inModel);
	if (animator == nullptr)
	{
		co_return;
	}
	int pose = PLAIN_POSE;
	if (inPoseId != -1)
	{
		pose = inPoseId + FIRST_OWN_POSE;
	}
	else if (!outPosePool->empty())
	{
		const auto chosen = outPosePool->begin() + engine::Random::Range(0, static_cast<int>(outPosePool->size()));
		pose = *chosen;
		outPosePool->erase(chosen);
	}
	animator->SetInteger("Menu_idle", pose);
}

engine::Task MostValuablePlayerLoader::SetWeaponPose(std::string inWeapon, engine::Ref<SceneObject> inModel)
{
	co_await engine::Seconds(SECONDS_BEFORE_POSE);
	engine::Animator* animator = AnimatorOf(inModel);
	if (animator == nullptr)
	{
		co_return;
	}
	if (const auto weapon = engine::EnumFromName<WeaponDefs::WeaponID>(inWeapon))
	{
		animator->SetInteger("Weapon_ID", static_cast<int>(*weapon));
	}
	else
	{
		engine::Log::Error("There is no weapon " + inWeapon);
	}
}

void MostValuablePlayerLoader::SetTint(const SceneObject& inModel, int inPosition)
{
	constexpr const char* RIM = "_FresnelColor";
	const engine::Color color = inPosition == 0 ? engine::Color{0.0f, 9.0f / 255.0f, 23.0f / 255.0f, 1.0f}
	                                            : engine::Color{0.0f, 26.0f / 255.0f, 63.0f / 255.0f, 1.0f};
	for (engine::Renderer* renderer : inModel.GetComponentsInChildren<engine::Renderer>())
	{
		for (const std::shared_ptr<engine::Material>& material : renderer->MaterialInstances())
		{
			// Rim light (Fresnel). Any lit material can have one, but the usual ones don't, because it costs time for
			// every pixel.
			if (material != nullptr && (material->Shader() == "Lit" || material->HasProperty(RIM)))
			{
				material->SetColor(RIM, color);
			}
		}
	}
}
