/*
 * An object with DeactivateAfter must still be active after 30 server frames and hidden after the
 * 31st, so the count of frames here is exact.
 */
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "unused/core/pools/DeactivateAfter.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(DeactivateAfter, HidesItsObjectOneFrameLaterAtTheEarliest)
{
	SceneObject& object = SceneObject::Create("Hint");
	object.AddComponent<DeactivateAfter>();
	for (int i = 0; i < 30; ++i)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	EXPECT_TRUE(object.IsActive());
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	EXPECT_FALSE(object.IsActive());
}
