#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

// How models are attached to each other: one model lists its attach points, and the other is moved below such a point.
namespace battle {

struct AttachPointId {
  ENGINE_RECORD(AttachPointId)
  int32_t Id = 0;

  friend constexpr bool operator==(AttachPointId, AttachPointId) = default;
};

struct AttachPoint {
  ENGINE_RECORD(AttachPoint)
  AttachPointId Id;
  engine::Ref<engine::Transform> Transform;
};

class IAttachmentContext {
 public:
  ENGINE_INTERFACE(IAttachmentContext)
  // Returns null for an unknown id.
  virtual const AttachPoint* GetAttachPoint(AttachPointId id) const = 0;
};

// Belongs on a model that can be attached to others.
class BaseAttachment : public engine::Component {
 public:
  ENGINE_TYPE(BaseAttachment)
  // Each Attach detaches the model first. If there is no such point, the model stays detached, and an error is logged.
  virtual void Attach(const IAttachmentContext& context) = 0;
  virtual void Attach(const IAttachmentContext& context, AttachPointId attachPointId) = 0;
  // Detaches the model, which keeps its pose in world space.
  virtual void Detach(const IAttachmentContext& context) = 0;
};

// Attaches a rigid model.
class TransformAttachment final : public BaseAttachment {
 public:
  ENGINE_TYPE(TransformAttachment)
  // Uses the last of its possible attach points that exists.
  void Attach(const IAttachmentContext& context) override;
  void Attach(const IAttachmentContext& context, AttachPointId attachPointId) override;
  void Detach(const IAttachmentContext& context) override;

 private:
  bool TryAttach(const IAttachmentContext& context, AttachPointId id);

  std::vector<AttachPointId> _possibleAttachPointIds;
  bool _isAttached = false;
};

// Attaches several models that go together, such as the pieces of one outfit.
class ContainerAttachment final : public BaseAttachment {
 public:
  ENGINE_TYPE(ContainerAttachment)
  void Attach(const IAttachmentContext& context) override;
  void Attach(const IAttachmentContext& context, AttachPointId attachPointId) override;
  void Detach(const IAttachmentContext& context) override;

 private:
  std::vector<engine::Ref<BaseAttachment>> _attachments;
};

// Attaches a model that bends with the body. While worn, each of the model's own bones hangs on the figure's bone of
// the same name, below the attach point. So detach the model before releasing it.
class SkinnedAttachment final : public BaseAttachment {
 public:
  ENGINE_TYPE(SkinnedAttachment)
  void Attach(const IAttachmentContext& context) override;
  // Refuses any attach point other than the model's own.
  void Attach(const IAttachmentContext& context, AttachPointId attachPointId) override;
  void Detach(const IAttachmentContext& context) override;

 private:
  struct AttachedBone {
    engine::Ref<engine::SceneObject> NewParent, OriginalParent, Bone;
    engine::Pose LocalPose;  // the bone's pose before the model was attached
  };

  void BuildAttachedBonesList(engine::Transform& source, const engine::SceneObject& destination);

  AttachPointId _attachPointId;
  engine::Ref<engine::Transform> _skeletonRoot;
  std::vector<engine::Ref<engine::Transform>> _keepBones;    // bones that the figure may lack; they stay with the model
  std::vector<engine::Ref<engine::Transform>> _ignoreBones;  // bones that stay with the model, with all below them
  std::vector<AttachedBone> _attachedBones;
  bool _isAttached = false;
};

}  // namespace battle
