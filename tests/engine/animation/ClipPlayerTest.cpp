/*
 * Plays a small door's clips through the real frame loop and checks its poses, events and layers.
 * The fixture writes the clips and the door's template into the storage folder; Make then creates
 * the door, and Watch runs frames and notes where the leaf is. A component beside the player
 * records in g_Squeaks the frame in which a clip event calls it, counted from Make.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/animation/AnimationClip.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

using namespace engine;
using ::testing::ElementsAre;

namespace
{

std::vector<int> g_Squeaks; // frame numbers

class TestDoor : public Component
{
public:
	static void Describe(TypeDescription& outType) { outType.Operation("OnSqueak", &TestDoor::OnSqueak); }
	void HandleCreated() override { GetComponent<ClipPlayer>()->SetPlaysOnWake(m_PlaysOnWake); }
	void OnSqueak() { g_Squeaks.push_back(static_cast<int>(Time::FrameCount()) - m_Start); }

	// Static, so that a test can set it before Make creates the door whose HandleCreated reads it.
	static inline bool m_PlaysOnWake = false;
	int m_Start = 0;
};
const Registration<TestDoor> DOOR("TestDoor");

class ClipPlayerTest : public testing::Test
{
protected:
	void SetUp() override
	{
		// Open moves the leaf ten units a second, with its event halfway; Shake turns the handle
		// by 30 degrees in 0.1 s.
		Storage::Write("data/Door.clips", R"(<Clips>
			<Clip Name="Open" Length="0.2">
				<Event Time="0.1" Call="OnSqueak"/>
				<Bone Name="Leaf"><Key Time="0"/><Key Time="0.2" Position="2 0 0"/></Bone>
			</Clip>
			<Clip Name="Shake" Length="0.1" Loop="true">
				<Bone Name="Leaf/Handle"><Key Time="0"/><Key Time="0.1" Rotation="0 0 30"/></Bone>
			</Clip>
		</Clips>)");
		Storage::Write("data/templates/Door.xml", R"(<Object name="Door"><ClipPlayer Clips="Door"/><TestDoor/>
			<Object name="Leaf" position="0 1 0"><Object name="Handle"/></Object></Object>)");
		Resources::SetDataFolder(Storage::Folder() + "/data");
	}

	void Make()
	{
		m_Player = Template::Load("Door").Instantiate()->GetComponent<ClipPlayer>();
		m_Leaf = m_Player->Holder().Find("Leaf");
		m_Player->GetComponent<TestDoor>()->m_Start = static_cast<int>(Time::FrameCount());
	}

	// The X position of the leaf after each frame.
	std::vector<float> Watch(int inFrames)
	{
		std::vector<float> places;
		for (int i = 0; i < inFrames; ++i)
		{
			Frame::Run(Time::SERVER_FRAME);
			// Rounded to hundredths so that ElementsAre can compare exactly, as in 0.6667 to 0.67.
			places.push_back(std::round(m_Leaf->LocalPosition().X * 100.0f) / 100.0f);
		}
		return places;
	}

	Ref<ClipPlayer> m_Player;
	Ref<SceneObject> m_Leaf;
};

} // namespace

TEST_F(ClipPlayerTest, DoorOpensAndClosesAtTheSetSpeed)
{
	Make();
	EXPECT_THAT(Watch(2), ElementsAre(0.0f, 0.0f)) << "another component has disabled playing on waking";
	ClipState& open = m_Player->States().front();
	EXPECT_FLOAT_EQ(open.Length(), 0.2f);
	open.Speed = 2.0f;
	m_Player->Play();
	EXPECT_THAT(Watch(5), ElementsAre(0.0f, 0.67f, 1.33f, 2.0f, 2.0f)) << "stays at the end of the clip";
	EXPECT_FALSE(m_Player->IsPlaying());
	open.Speed = -2.0f;
	open.SetNormalizedTime(1.0f);
	m_Player->Play("Open");
	EXPECT_THAT(Watch(4), ElementsAre(2.0f, 1.33f, 0.67f, 0.0f));
	EXPECT_FALSE(m_Player->IsPlaying());
	// At double speed a frame of 1/30 s moves the clip by 0.067 s. The event at 0.1 s thus falls
	// between the fourth and fifth frame after Make, and on the way back between the ninth and
	// tenth.
	EXPECT_THAT(g_Squeaks, ElementsAre(5, 10)) << "once in each direction";
	EXPECT_FLOAT_EQ(m_Leaf->LocalPosition().Y, 1.0f) << "clips move objects relative to their rest position";
}

TEST_F(ClipPlayerTest, SamplingPosesTheObjectWithoutPlaying)
{
	Make();
	m_Player->Sample(0.1f);
	EXPECT_FLOAT_EQ(m_Leaf->LocalPosition().X, 1.0f);
	m_Player->Sample(0.0f);
	EXPECT_FLOAT_EQ(m_Leaf->LocalPosition().X, 0.0f);
	EXPECT_FALSE(m_Player->IsPlaying());
	EXPECT_TRUE(g_Squeaks.empty());
}

TEST_F(ClipPlayerTest, ClipsOnDifferentLayersPlayTogether)
{
	TestDoor::m_PlaysOnWake = true;
	Make();
	Watch(2);
	EXPECT_TRUE(m_Player->States()[0].IsPlaying);
	m_Player->FindState("Shake")->Layer = 1;
	m_Player->Play("Shake");
	Watch(3);
	EXPECT_TRUE(m_Player->States()[0].IsPlaying);
	// The first frame shows the start of the clip, so three frames reach 0.067 s of 0.1 s, or 20
	// of 30 degrees.
	EXPECT_NEAR(m_Leaf->Find("Handle")->LocalEuler().Z, 20.0f, 0.2f);
	m_Player->FindState("Shake")->Layer = 0;
	m_Player->Play("Shake");
	EXPECT_FALSE(m_Player->States()[0].IsPlaying);
	m_Player->Stop();
	EXPECT_FALSE(m_Player->IsPlaying());
}

TEST_F(ClipPlayerTest, ReplacedClipsUseTheSameRestPose)
{
	Storage::Write("data/Sunk.clips",
	               R"(<Clips><Clip Name="Sunk"><Bone Name="Leaf"><Key Position="0 -1 0"/></Bone></Clip></Clips>)");
	Make();
	m_Player->Sample(0.2f);
	m_Player->SetClips(Resources::Load<AnimationClips>("Sunk"));
	m_Player->Sample(0.0f);
	// The old clip left the leaf at (2, 1, 0). Lowering it by 1 gives zero only from the first
	// rest pose, (0, 1, 0); a pose taken anew in SetClips would leave X at 2.
	EXPECT_EQ(m_Leaf->LocalPosition(), Vector3::Zero());
}
