#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{

class Camera;
class Renderer;

// Shows one of several sets of renderers, by how high the object stands in the picture.
class LodGroup final : public Component
{
public:
	struct Level
	{
		// The level shows from this share of the picture's height up.
		float Height = 0.0f;
		std::vector<Ref<Renderer>> Renderers;

		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("Height", &Level::Height);
			outRecord.Field("Renderers", &Level::Renderers);
		}
	};

	void HandleEnabled() override;
	void HandleDisabled() override;

	const std::vector<Level>& Levels() const { return m_Levels; }
	void SetLevels(std::vector<Level> inLevels) { m_Levels = std::move(inLevels); }
	// The height of the object that the levels are chosen by, in metres.
	float Size() const { return m_Size; }
	void SetSize(float inSize) { m_Size = inSize; }

	// The finest level that is drawn anywhere, 0 for all.
	static int MaximumLevel();
	static void SetMaximumLevel(int inLevel);
	// Above 1 the finer levels reach farther.
	static float Bias();
	static void SetBias(float inBias);

	// Which level the camera sees; -1 when the object is too small for any.
	int LevelFor(const Camera& inCamera) const;

	// For the device, before the camera draws: hides what is not of the level that it sees.
	static void Apply(const Camera& inCamera);
	// The same before shadows are drawn, which show no more than the coarsest level has.
	static void ApplyCoarsest();

	static void Describe(TypeDescription& outType);

private:
	void Show(int inLevel) const;

	std::vector<Level> m_Levels;
	float m_Size = 1.0f;
};

} // namespace engine
