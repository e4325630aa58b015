#pragma once

#include "engine/window/DrawList.h"

#include <array>

namespace engine
{

class Camera;
class Light;
struct DrawStatistics;

// The picture of what the sun reaches first, around the place where the player looks.
class ShadowMap
{
public:
	// Once a frame, for the main view.
	void Draw(const Camera& inCamera, const Light* inSun, DrawStatistics& ioStatistics);
	bool IsReady() const { return m_IsReady; }
	// What the programs need to look into it.
	const Matrix4& WorldToShadow() const { return m_Maps[m_Shown].WorldToShadow; }
	void Bind() const;

private:
	struct Map
	{
		GlTexture Depth;
		GlTexture Copy; // what the programs look into, where it needs one
		GlFramebuffer Framebuffer;
		Matrix4 WorldToShadow;
		Vector3 Middle;
		float Reach = 0.0f;
		int Size = 0;
		bool IsSmooth = false;

		void Resize(int inSize, bool inIsSmooth);
		void Finish() const;
		void PointAt(const Vector3& inMiddle, float inReach, const Quaternion& inRotation);
	};

	// Draws every so many-th renderer, the first of them being that one.
	void DrawSlice(const Map& inMap, int inSlice, int inSlices, DrawStatistics& ioStatistics);
	void Gather(const Map& inMap, int inSlice, int inSlices);

	bool m_IsReady = false;
	// Of slow shadows one is looked into while the other is in the making; the others need one.
	std::array<Map, 2> m_Maps;
	std::size_t m_Shown = 0;
	int m_NextSlice = 0;
	int m_Rest = 0; // frames until slow shadows are drawn anew
	DrawList m_List;
	StreamBuffer m_ViewBuffer;
};

} // namespace engine
