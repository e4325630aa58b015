#include "apps/scripted/ScriptedClient.h"
#include "engine/core/EnumNames.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <functional>

using engine::KeyCode;

namespace
{

constexpr int CLICKS = 6;

// Long enough for the server to stop accepting the client's commands.
constexpr double CLIENT_STALL_SECONDS = 1.3;

// A client whose process can stall, as on a computer that runs out of memory.
class StallingClient
{
public:
	explicit StallingClient(ScriptedClient& inClient) : m_Client(inClient) {}

	void RunUntil(const std::function<bool()>& inCondition)
	{
		while (!inCondition())
		{
			Stall(engine::Time::SERVER_FRAME);
			engine::Frame::Run(engine::Time::SERVER_FRAME);
		}
	}
	void Run(double inSeconds)
	{
		const double end = engine::Time::Now() + inSeconds;
		RunUntil([end] { return engine::Time::Now() >= end; });
	}
	void Stall(double inSeconds)
	{
		m_Next += inSeconds;
		while (WaitForNextStep() < m_Next)
		{
		}
	}
	void Press(KeyCode inKey)
	{
		m_Client.Hold(inKey);
		Run(0.1);
		m_Client.Release(inKey);
		Run(0.3);
	}

	const WeaponSelector& Hands() const { return *m_Client.Body()->GetComponentInChildren<WeaponSelector>(true); }
	WeaponItem& Gun() const { return *Hands().GetCurrentWeaponController()->WeaponItem(); }
	// Returns the number of shots that the clicks fire.
	int Click()
	{
		const int before = Gun().AmmoCount();
		for (int i = 0; i < CLICKS; ++i)
		{
			Press(KeyCode::MouseLeft);
		}
		return before - Gun().AmmoCount();
	}

private:
	ScriptedClient& m_Client;
	double m_Next = WaitForNextStep();
};

void WriteMagazines(Board& outBoard, const std::string& inWhose, const engine::SceneObject& inBody)
{
	for (const WeaponController* weapon : inBody.GetComponentsInChildren<WeaponController>(true))
	{
		if (weapon->WeaponItem() != nullptr)
		{
			outBoard.Write(inWhose + std::string(engine::EnumName(weapon->m_WeaponID)),
			               weapon->WeaponItem()->AmmoCount());
		}
	}
}

void PlayWithStalls(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	StallingClient player(client);
	player.RunUntil([&] { return outBoard.Has("placed") && client.Body() != nullptr; });
	player.Run(5.0);

	player.Stall(CLIENT_STALL_SECONDS);
	player.Press(KeyCode::Digit2);
	const WeaponDefs::WeaponID first = player.Gun().WeaponID;
	player.RunUntil([&] { return player.Gun().WeaponID != first && !player.Hands().IsChangingWeapon(); });
	outBoard.Write("shots of the next gun", player.Click());

	player.Stall(CLIENT_STALL_SECONDS);
	player.Press(KeyCode::R);
	player.Run(4.0);
	outBoard.Write("shots after a reload", player.Click());

	player.Stall(CLIENT_STALL_SECONDS);
	outBoard.Write("shots at once", player.Click());
	player.Run(3.0);
	WriteMagazines(outBoard, "client's ", *client.Body());
	outBoard.Write("done", "");
	player.Run(100.0);
}

} // namespace

TEST(SilentClientTest, ClientFiresAndReloadsNormallyAfterAStall)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("Anna", PlayWithStalls);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1, [](ClassBuild& outBuild) {
			outBuild.PrimaryID = WeaponDefs::WeaponID::M16;
			outBuild.SecondaryID = WeaponDefs::WeaponID::Glock;
		});
		outBoard.Write("placed", "");
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 90.0));
		for (const char* shots : {"shots of the next gun", "shots after a reload", "shots at once"})
		{
			EXPECT_EQ(outBoard.ReadNumber(shots), CLICKS) << shots;
		}
		const engine::SceneObject& body = *ClientManager::Clients().front()->m_PlayerSceneObject;
		for (const WeaponController* weapon : body.GetComponentsInChildren<WeaponController>(true))
		{
			const std::string name(engine::EnumName(weapon->m_WeaponID));
			if (weapon->WeaponItem() != nullptr)
			{
				EXPECT_EQ(weapon->WeaponItem()->AmmoCount(), outBoard.ReadNumber("client's " + name)) << name;
			}
		}
	});
	processes.Run();
}
