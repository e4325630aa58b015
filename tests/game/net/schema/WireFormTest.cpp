#include "engine/net/BitStream.h"
#include "engine/net/WireValue.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/WorldStates.h"

#include <gtest/gtest.h>

using engine::Vector3;

namespace
{

// Returns the object as the other end receives it.
template <class Type>
engine::Pooled<Type> Travel(const Type& inObject)
{
	engine::BitWriter packet;
	engine::WriteAll(inObject, packet);
	engine::BitReader reader(packet.Bytes());
	auto arrived = engine::Pooled<Type>::Take(Type::Meta());
	engine::ReadAll(*arrived, reader);
	return arrived;
}

int BitsOf(const engine::NetObject& inObject)
{
	engine::BitWriter packet;
	engine::WriteAll(inObject, packet);
	return packet.BitCount();
}

} // namespace

// Quantization rounds down to whole steps, and peers rely on it: with a step of 0.001, 1 arrives as 0.999.
TEST(WireFormTest, FloatsAreQuantizedToWholeSteps)
{
	const struct
	{
		const engine::NetType& Type;
		int Property;
		float Value;
		float Arrives;
	} cases[] = {
	    {Player_FlashEvent::Meta(), 1, 2.37f, 2.3f},
	    {Player_FlashEvent::Meta(), 1, 30.0f, 25.0f},
	    {G_MessagePersonalEvent::Meta(), 6, 7.999f, 7.99f},
	    {G_ServerProfilerEvent::Meta(), 0, 5.678f, 5.67f},
	    {Player_ResetEvent::Meta(), 2, 123.456f, 123.45f},
	    {Player_DamageEvent::Meta(), 6, 0.005f, 0.0f},
	    {IB_TargetObject::Meta(), 1, 1.0f, 0.999f},
	    {IB_TargetObject::Meta(), 1, 5.0f, 1.999f},
	    {IB_HumanState::Meta(), 2, 0.0f, 0.0f},
	    {IB_PlayerMoveCommandInput::Meta(), 0, 0.0f, 0.0f},
	};
	for (const auto& expected : cases)
	{
		const auto sent = engine::Pooled<engine::NetObject>::Take(expected.Type);
		sent->SetFloat(expected.Property, expected.Value);
		engine::BitWriter packet;
		engine::WriteAll(*sent, packet);
		engine::BitReader reader(packet.Bytes());
		const auto arrived = engine::Pooled<engine::NetObject>::Take(expected.Type);
		engine::ReadAll(*arrived, reader);
		EXPECT_NEAR(arrived->Float(expected.Property), expected.Arrives, 1e-4f)
		    << expected.Type.Properties()[static_cast<std::size_t>(expected.Property)].Path << " " << expected.Value;
	}
}

TEST(WireFormTest, ShotsAndHitsArriveWithinTheirPrecision)
{
	CreateBulletEvent bullet;
	bullet.SetPosition({12.345f, 400.0f, -301.0f});
	bullet.SetDirection({0.0f, 0.0f, 1.0f});
	bullet.SetFrame(-5);
	const auto shot = Travel(bullet);
	EXPECT_LT(engine::Distance(shot->Position(), {12.34f, 300.0f, -300.0f}), 1e-3f);
	EXPECT_LT(engine::Distance(shot->Direction(), {-0.001f, -0.001f, 0.999f}), 1e-5f);
	EXPECT_EQ(shot->Frame(), -5);

	Player_DamageEvent damage;
	damage.SetSourceDirection({0.6f, 0.8f, 0.0f});
	EXPECT_LT(engine::Distance(Travel(damage)->SourceDirection(), {0.6f, 0.0f, 0.0f}), 1e-5f);
	EXPECT_EQ(BitsOf(damage), 1 + 1 + 33 + 3 + 18 + 10); // null entity references take one bit each
}

TEST(WireFormTest, CommandsArriveWithFullPrecision)
{
	EXPECT_EQ(BitsOf(IB_PlayerMoveCommandInput()), 238);
	EXPECT_EQ(BitsOf(IB_PlayerMoveCommandResult()), 112);

	IB_PlayerMoveCommandInput input;
	input.SetTimeStamp(12345.678f);
	input.SetUsing(true);
	input.SetWeaponID(24);
	const auto arrived = Travel(input);
	EXPECT_EQ(arrived->TimeStamp(), 12345.678f);
	EXPECT_TRUE(arrived->Using());
	EXPECT_EQ(arrived->WeaponID(), 24);
}

TEST(WireFormTest, IntegersAndTextsArriveUnchanged)
{
	Player_ReloadRequest reload;
	reload.SetAmmoAmount(-1);
	EXPECT_EQ(Travel(reload)->AmmoAmount(), -1);

	G_MessageSystemEvent message;
	message.SetSource("Ondřej");
	const auto arrived = Travel(message);
	EXPECT_EQ(arrived->Source().Text(), "Ondřej");
	EXPECT_EQ(arrived->Target().Text(), "");
}
