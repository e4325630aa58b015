#include "unused/showroom/ClipPreview.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/render/Camera.h"
#include "game/core/scene/Extensions.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<ClipPreview> CLIP_PREVIEW_REGISTRATION("ClipPreview");
const engine::Registration<ClipView> CLIP_VIEW_REGISTRATION("ClipView");

constexpr int MOMENTS = 8;
constexpr float MOMENT_GAP = 1.45f; // in metres
constexpr float ROW_GAP = 2.2f;
constexpr float BODY_TURN = 145.0f; // between front and side view, in degrees
constexpr float HALF_HEIGHT = 0.5f * ROW_GAP * ClipView::ROWS;

void Add(const engine::AnimationClip& inClip, float inTime, const SceneObject& inBody)
{
	for (const engine::BoneTrack& track : inClip.Bones)
	{
		if (SceneObject* bone = TransformUtilities::FindDeepChild(inBody, track.Name))
		{
			const engine::BonePose pose = track.At(inTime);
			bone->SetLocalPosition(bone->LocalPosition() + pose.Position);
			bone->SetLocalRotation(bone->LocalRotation() * pose.Rotation);
		}
	}
}

} // namespace

void ClipPreview::HandleCreated()
{
	for (const std::string& file : m_Clips)
	{
		const auto clips = engine::Resources::Load<engine::AnimationClips>(file);
		for (std::size_t first = 0; first < clips->Clips.size(); first += ClipView::ROWS)
		{
			std::string name = file.substr(file.rfind('/') + 1);
			for (std::size_t i = first; i < std::min(first + ClipView::ROWS, clips->Clips.size()); ++i)
			{
				name += " " + clips->Clips[i].Name;
			}
			SceneObject& object = SceneObject::Create(name, &Holder());
			object.SetActive(false);
			object.SetPosition({0.0f, HALF_HEIGHT, -10.0f});
			auto& camera = object.AddComponent<engine::Camera>();
			camera.SetOrthographic(true);
			camera.SetOrthographicSize(HALF_HEIGHT);
			camera.SetClear(engine::Camera::ClearMode::Color);
			camera.SetBackgroundColor({0.55f, 0.58f, 0.62f, 1.0f});
			auto& view = object.AddComponent<ClipView>();
			view.m_Clips = clips;
			view.m_Body = m_Body;
			view.m_First = first;
			view.m_IsAdditive = std::find(m_Additive.begin(), m_Additive.end(), file) != m_Additive.end();
		}
	}
}

void ClipPreview::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Clips", &ClipPreview::m_Clips);
	outType.Field("m_Additive", &ClipPreview::m_Additive);
	outType.Field("m_Body", &ClipPreview::m_Body);
}

void ClipView::HandleEnabled()
{
	for (std::size_t row = 0; m_Clips != nullptr && row < ROWS && m_First + row < m_Clips->Clips.size(); ++row)
	{
		const engine::AnimationClip& clip = m_Clips->Clips[m_First + row];
		for (int moment = 0; moment < MOMENTS; ++moment)
		{
			SceneObject* body = m_Body.Instantiate(&Holder());
			body->SetPosition({MOMENT_GAP * (static_cast<float>(moment) - 0.5f * (MOMENTS - 1)),
			                   ROW_GAP * static_cast<float>(ROWS - 1 - row) + 0.1f, 0.0f});
			body->SetRotation(engine::Quaternion::FromAxis(BODY_TURN, Vector3::Up()));
			auto& player = *body->GetComponent<engine::ClipPlayer>();
			// Most clips animate only a part of the body. The rest keeps its previous pose.
			player.Sample(0.0f);
			const float time = clip.Length * static_cast<float>(moment) / (MOMENTS - 1);
			if (m_IsAdditive)
			{
				Add(clip, time, *body);
				continue;
			}
			player.SetClips(m_Clips);
			player.Sample(clip.Name, time);
		}
	}
}
