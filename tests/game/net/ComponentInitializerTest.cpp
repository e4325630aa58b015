#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Network.h"
#include "game/net/NetworkSetUp.h"
#include "tests/support/Processes.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::Network;

namespace
{

int s_Created = 0;

class CreationCounter final : public engine::Component
{
public:
	void HandleCreated() override { ++s_Created; }
};
const engine::Registration<CreationCounter> CREATION_COUNTER_REGISTRATION("CreationCounter");

struct RoleCase
{
	const char* Name;
	void (*Start)();
	bool HasClientPart, HasServerPart;
	int Awake;

	friend void PrintTo(const RoleCase& inCase, std::ostream* outText) { *outText << inCase.Name; }
};

class ComponentInitializerTest : public ::testing::TestWithParam<RoleCase>
{
};

} // namespace

TEST_P(ComponentInitializerTest, RemovesObjectsThatTheRoleDoesNotNeed)
{
	SetUpNetwork();
	GetParam().Start();
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	ASSERT_EQ(Network::IsRunning(), !(GetParam().HasClientPart && GetParam().HasServerPart));

	const engine::SceneObject& thing = *MakeTemplate("Thing", R"(
		<Object name="Thing">
			<ComponentInitializer>
				<m_RemoveSceneObjectOnServer><Item>ForClients</Item></m_RemoveSceneObjectOnServer>
				<m_RemoveSceneObjectOnClient><Item>ForServers</Item></m_RemoveSceneObjectOnClient>
			</ComponentInitializer>
			<Object name="ForClients"><CreationCounter/></Object>
			<Object name="ForServers"><CreationCounter/></Object>
			<Object name="ForAll"><CreationCounter/></Object>
		</Object>)")
	                                        .Instantiate();
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	EXPECT_EQ(thing.Find("ForClients") != nullptr, GetParam().HasClientPart);
	EXPECT_EQ(thing.Find("ForServers") != nullptr, GetParam().HasServerPart);
	EXPECT_EQ(s_Created, GetParam().Awake);
}

INSTANTIATE_TEST_SUITE_P(Roles, ComponentInitializerTest,
                         ::testing::Values(RoleCase{"Alone", [] {}, true, true, 3},
                                           RoleCase{"Server",
                                                    [] {
	                                                    Network::StartServer({engine::EndPoint::LOOPBACK, 0, {}});
                                                    },
                                                    false, true, 2},
                                           RoleCase{"Client", [] { Network::StartClient(); }, true, false, 2}),
                         [](const auto& inInfo) { return inInfo.param.Name; });
