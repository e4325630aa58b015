#include "engine/net/BitStream.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/LobbyStates.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/NetSessionInternal_User.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/ProjectileStates.h"
#include "game/net/schema/WorldStates.h"

#include <gtest/gtest.h>

#include <iterator>
#include <stdexcept>

using engine::NetType;
using engine::NetTypes;
using engine::Vector3;

namespace
{

std::string KeyText(const engine::TypeKey& inKey)
{
	std::string text;
	for (const std::uint8_t byte : inKey)
	{
		text += "0123456789abcdef"[byte / 16];
		text += "0123456789abcdef"[byte % 16];
	}
	return text;
}

} // namespace

// Development clients of other builds rely on these type IDs, because their protocol isn't checked.
TEST(SchemaTest, RegistersEveryTypeInItsOrder)
{
	NetSessionInternal_User::EnvironmentSetup();

	const std::vector<const NetType*>& types = NetTypes::All();
	ASSERT_EQ(types.size(), 72u);
	EXPECT_EQ(types[0]->Name(), "BO_LobbyObject");
	EXPECT_EQ(types[1]->Name(), "B_PlayerMoveCommand");
	for (std::size_t i = 2; i < 51; ++i)
	{
		EXPECT_EQ(types[i]->Id(), static_cast<int>(i));
		EXPECT_EQ(types[i]->GetKind(), NetType::Kind::Event);
	}
	const int states[] = {65, 51, 62, 56, 63, 52, 70, 71, 58, 54, 55, 66, 67, 60, 53, 64, 69, 68, 59, 61, 57};
	for (std::size_t i = 0; i < std::size(states); ++i)
	{
		EXPECT_EQ(types[51 + i]->Id(), states[i]);
	}
	EXPECT_EQ(NetTypes::Find(73), nullptr);
	EXPECT_EQ(NetTypes::Find(74), nullptr);
	EXPECT_EQ(KeyText(NetTypes::Find(typeid(IB_ContentState))->Key()), "67d5562dcda3d74f951b06d6bf3a9aed");
	EXPECT_THROW(NetSessionInternal_User::EnvironmentSetup(), std::runtime_error);

	EXPECT_EQ(StateSerializerTypeIds::All().size(), 21u);
	EXPECT_TRUE(StateSerializerTypeIds::All().back().Interface == typeid(IB_ScoreState));
	EXPECT_EQ(KeyText(StateSerializerTypeIds::All().back().Key), "8657e27676b10849aabf5a6f3cff4883");
}

// Otherwise a modified client could crowd out the server's own events, such as the position of a respawned player.
TEST(SchemaTest, ServerLimitsEveryEventThatItRelays)
{
	for (const NetType* type : NetSessionInternal_User::RegisteredTypes())
	{
		const auto mayComeFromClients = [](engine::EventSender inSender) {
			return inSender != engine::EventSender::Nobody && inSender != engine::EventSender::ServerOnly;
		};
		if (type->GetKind() == NetType::Kind::Event && !type->IsRequest() &&
		    (mayComeFromClients(type->GlobalSender()) || mayComeFromClients(type->EntitySender())))
		{
			EXPECT_GT(type->RelayLimit(), 0) << type->Name();
		}
	}
}

TEST(SchemaTest, ObjectSlotAndPropertyCountsAreStable)
{
	const struct
	{
		const NetType& Type;
		int Objects;
		int Slots;
		int Properties;
		int IdBits;
	} cases[] = {
	    {B_PlayerMoveCommand::Meta(), 3, 19, 19, 5}, {IB_SoldierState::Meta(), 1, 22, 17, 5},
	    {IB_SceneObject::Meta(), 1, 3, 3, 2},        {IB_ProjectileStateSimple::Meta(), 1, 4, 2, 2},
	    {IB_ProjectileState::Meta(), 1, 4, 4, 3},    {IB_ProjectilePhysicsState::Meta(), 1, 5, 5, 3},
	    {IB_HumanState::Meta(), 1, 13, 9, 4},        {IB_SoldierStateWithGrenade::Meta(), 1, 23, 18, 5},
	    {IB_MovingDoorState::Meta(), 1, 2, 2, 2},    {IB_SentryGunState::Meta(), 1, 11, 8, 4},
	    {IB_VanState::Meta(), 1, 2, 2, 2},           {IB_TripMineState::Meta(), 1, 5, 3, 2},
	    {IB_TimeManagerState::Meta(), 1, 2, 2, 2},   {IB_GameState::Meta(), 1, 3, 3, 2},
	    {IB_AbilityState::Meta(), 1, 3, 2, 2},       {IB_PlayerState::Meta(), 1, 26, 20, 5},
	    {IB_ContentState::Meta(), 1, 1, 1, 1},       {IB_TargetObject::Meta(), 1, 4, 3, 2},
	    {IBL_LobbyState::Meta(), 10, 67, 67, 7},     {BO_LobbyObject::Meta(), 1, 8, 8, 4},
	};
	for (const auto& expected : cases)
	{
		SCOPED_TRACE(expected.Type.Name());
		EXPECT_EQ(expected.Type.ObjectCount(), expected.Objects);
		EXPECT_EQ(expected.Type.SlotCount(), expected.Slots);
		EXPECT_EQ(expected.Type.PropertyCount(), expected.Properties);
		EXPECT_EQ(expected.Type.PropertyIdBits(), expected.IdBits);
	}
}

// Peers that declare other value ranges would read garbage.
TEST(SchemaTest, PropertyBitsAreStable)
{
	const struct
	{
		const NetType& Type;
		std::vector<int> Bits;
	} cases[] = {
	    {IB_PlayerMoveCommandInput::Meta(), {8, 8, 17, 15, 1, 1, 1, 1, 1, 1, 54, 51, 14, 7, 1, 32}},
	    {IB_PlayerMoveCommandResult::Meta(), {63, 17, 32}},
	    {IB_PlayerState::Meta(), {63, 17, 10, 1, 11, 11, 10, 10, 1, 1, 1, 1, 1, 1, 7, 51, 8, 11, 4, 1}},
	    {IB_ProjectilePhysicsState::Meta(), {60, 32, 11, 1, 33}},
	    {IB_SentryGunState::Meta(), {63 + 128, 1, 128, 15, 15, 1, 1, 1}},
	    {IB_AbilityState::Meta(), {2, 8}},
	    {IB_SceneObject::Meta(), {8, 18, 1}},
	    {IB_TargetObject::Meta(), {2, 12, 3}},
	    {IB_GameState::Meta(), {4, 14, 14}},
	    {CreateBulletEvent::Meta(), {32, 48, 33, 32}},
	    {Player_DamageEvent::Meta(), {32, 32, 33, 1, 1, 1, 18, 10}},
	    {Player_FlashEvent::Meta(), {32, 8}},
	};
	for (const auto& expected : cases)
	{
		SCOPED_TRACE(expected.Type.Name());
		ASSERT_EQ(expected.Type.PropertyCount(), static_cast<int>(expected.Bits.size()));
		for (std::size_t i = 0; i < expected.Bits.size(); ++i)
		{
			EXPECT_EQ(expected.Type.Properties()[i].DeclaredBits(), expected.Bits[i]) << i;
		}
	}
}

TEST(SchemaTest, OnlyBaseProjectilesSpawnOnAGrid)
{
	EXPECT_EQ(IB_ProjectileState::Meta().SpawnPosition().Bits, 21);
	EXPECT_EQ(IB_ProjectileState::Meta().SpawnRotation().Bits, 8);
	EXPECT_EQ(IB_ProjectilePhysicsState::Meta().SpawnPosition().Bits, 32);
	EXPECT_EQ(IB_PlayerState::Meta().SpawnRotation().Bits, 32);
}

TEST(SchemaTest, StateSettersClampAndMarkOnlyChanges)
{
	IB_PlayerState state;
	state.SetSPActual(1500);
	state.SetHPNormalized(1.2f);
	state.SetYaw(400.0f);
	state.SetWeaponID(200);
	state.SetShootOffset({50.0f, 0.0f, -50.0f});
	EXPECT_EQ(state.SPActual(), 1000);
	EXPECT_EQ(state.HPNormalized(), 1.0f);
	EXPECT_EQ(state.Yaw(), 360.0f);
	EXPECT_EQ(state.WeaponID(), 127);
	EXPECT_EQ(state.ShootOffset(), Vector3(44.0f, 0.0f, -44.0f));
	EXPECT_EQ(state.Changed().to_string(), engine::PropertySet(0b1100'0000'0100'0110).to_string());

	state.Changed().reset();
	state.SetSPActual(1000);
	state.SetYaw(500.0f);
	EXPECT_TRUE(state.Changed().none());

	// The interface that soldiers and players share accesses the same value.
	IB_HumanState& human = state;
	EXPECT_EQ(human.SPActual(), 1000);
	IB_SoldierStateWithGrenade soldier;
	engine::NetState& anybody = soldier;
	EXPECT_EQ(dynamic_cast<IB_SoldierState*>(&anybody), nullptr);
	EXPECT_NE(dynamic_cast<IB_HumanState*>(&anybody), nullptr);
}

TEST(SchemaTest, LobbySlotsMarkTheirOwnProperties)
{
	IBL_LobbyState lobby;
	EXPECT_EQ(lobby.Players()[7].PropertyOffset(), 56);
	EXPECT_EQ(lobby.Players()[7].ObjectOffset(), 9);

	const engine::SharedText name("Somebody");
	lobby.Players()[7].SetName(name);
	lobby.SetMapNameIndex(20);
	EXPECT_TRUE(lobby.Changed().test(58));
	EXPECT_TRUE(lobby.Changed().test(66));
	EXPECT_EQ(lobby.Changed().count(), 2u);
	EXPECT_EQ(lobby.MapNameIndex(), 14);

	lobby.Changed().reset();
	lobby.Players()[7].SetName(name);
	EXPECT_TRUE(lobby.Changed().none());
	lobby.Players()[7].SetName("Somebody");
	EXPECT_TRUE(lobby.Changed().test(58));

	int places = 0;
	for (const BO_LobbyObject& place : lobby.Players())
	{
		places += place.State() == 0 ? 1 : 0;
	}
	EXPECT_EQ(places, 8);
}

TEST(SchemaTest, PoolsReturnTheOldestObjectFirst)
{
	const NetType& vans = IB_VanState::Meta();
	std::unique_ptr<engine::NetObject> first = vans.Create();
	std::unique_ptr<engine::NetObject> second = vans.Create();
	const engine::NetObject* expected[] = {first.get(), second.get()};
	vans.Return(std::move(first));
	vans.Return(std::move(second));
	vans.Return(std::make_unique<IB_GameState>());
	vans.Return(nullptr);
	const auto one = vans.Create();
	const auto two = vans.Create();
	EXPECT_EQ(one.get(), expected[0]);
	EXPECT_EQ(two.get(), expected[1]);
	EXPECT_EQ(&vans.Create()->Type(), &vans);

	// Pooled objects are reset before they are used again.
	engine::Pooled<IB_VanState>::Take(vans)->SetState(3);
	EXPECT_EQ(engine::Pooled<IB_VanState>::Take(vans)->State(), 0);
}

TEST(SchemaTest, CommandHoldsInputAndResult)
{
	const engine::Pooled<IB_PlayerMoveCommandInput> input = B_PlayerMoveCommand::Create();
	input->SetMoveAxisVertical(1.7f);
	input->SetDistance(-1.0f);
	EXPECT_EQ(input->MoveAxisVertical(), 1.0f);
	EXPECT_EQ(input->Distance(), 0.0f);

	auto& command = dynamic_cast<B_PlayerMoveCommand&>(input->Root());
	EXPECT_EQ(&command.Input(), input.Get());
	command.Result().SetYaw(90.0f);
	EXPECT_TRUE(command.Changed().test(17));
}

TEST(SchemaTest, ScenesAndTemplatesHaveStableIds)
{
	EXPECT_EQ(NetTemplates::All().size(), 29u);
	EXPECT_EQ(NetTemplates::NetTargetState, 14);
	EXPECT_EQ(NetTemplates::sec_safe_1x1_titan_mirror, 29);

	EXPECT_EQ(NetScenes::AllScenes().front(), "Initializer");
	EXPECT_EQ(NetScenes_Internal::GetSceneIndex(NetScenes::HarborBank), 16);
	EXPECT_EQ(NetScenes_Internal::GetSceneName(27), "TutorialMenu");
	EXPECT_THROW(NetScenes_Internal::GetSceneIndex("Nowhere"), std::out_of_range);
	const int count = static_cast<int>(NetScenes::AllScenes().size());
	EXPECT_EQ(NetScenes_Internal::GetSceneName(count - 1), NetScenes::AllScenes().back())
	    << "the last scene is included";
	EXPECT_THROW(NetScenes_Internal::GetSceneName(count), std::out_of_range);
	NetScenes::AddScene(1, 2, "Another");
	EXPECT_EQ(NetScenes_Internal::GetSceneIndex("Another"), 65538);
	EXPECT_THROW(NetScenes::AddScene(0, 99, "HUD"), std::invalid_argument);
	EXPECT_THROW(NetScenes::AddScene(0, 16, "Twice"), std::invalid_argument);
}
