/*
 * Moves models below the attach points of another object and takes them away again. The rigid and
 * the skinned kind ask the context for a point, hang their object below its transform and clear
 * the local pose, while the container passes each call on to its parts. The skinned kind also
 * moves single bones and records their former parents and poses, so that Detach can put them back.
 * A new Attach on an attached model therefore runs Detach first.
 */
#include "battle/stage/visuals/Attachments.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/render/Renderers.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("TransformAttachment");
const engine::Logger kSkinnedLog = engine::Logger::Get("SkinnedAttachment");

}  // namespace

void AttachPointId::Describe(engine::TypeBuilder<AttachPointId>& t) {
  t.Field("Id", &AttachPointId::Id);
}
void AttachPoint::Describe(engine::TypeBuilder<AttachPoint>& t) {
  // The registered names differ from the members' names here, so renaming a member does not rename
  // the field.
  t.Field("_id", &AttachPoint::Id);
  t.Field("_transform", &AttachPoint::Transform);
}
void BaseAttachment::Describe(engine::TypeBuilder<BaseAttachment>& t) {
  t.Base<Component>();
}
void TransformAttachment::Describe(engine::TypeBuilder<TransformAttachment>& t) {
  t.Base<BaseAttachment>();
  t.Field("_possibleAttachPointIds", &TransformAttachment::_possibleAttachPointIds);
}
void ContainerAttachment::Describe(engine::TypeBuilder<ContainerAttachment>& t) {
  t.Base<BaseAttachment>();
  t.Field("_attachments", &ContainerAttachment::_attachments);
}
void SkinnedAttachment::Describe(engine::TypeBuilder<SkinnedAttachment>& t) {
  t.Base<BaseAttachment>();
  t.Field("_attachPointId", &SkinnedAttachment::_attachPointId);
  t.Field("_skeletonRoot", &SkinnedAttachment::_skeletonRoot);
  t.Field("_keepBones", &SkinnedAttachment::_keepBones);
  t.Field("_ignoreBones", &SkinnedAttachment::_ignoreBones);
}

// --- TransformAttachment: rigid models

void TransformAttachment::Attach(const IAttachmentContext& context) {
  if (_isAttached) Detach(context);
  // The operator |= does not stop at the first success, so each id is tried and each success moves
  // the model again. With ids 1 and 2 and both points present, the model ends below 2; with only 1
  // present, it stays below 1.
  for (const AttachPointId id : _possibleAttachPointIds) _isAttached |= TryAttach(context, id);
  if (!_isAttached) kLog.Error("Can't find proper attach point for {Name}", Object().Name());
}

void TransformAttachment::Attach(const IAttachmentContext& context, AttachPointId attachPointId) {
  if (_isAttached) Detach(context);
  _isAttached = TryAttach(context, attachPointId);
  if (!_isAttached) kLog.Error("Can't find proper attach point for {Name}", Object().Name());
}

// Returns false for an unknown id and also for a known point whose transform is empty. In both
// cases the model is left as it was.
bool TransformAttachment::TryAttach(const IAttachmentContext& context, AttachPointId id) {
  const AttachPoint* point = context.GetAttachPoint(id);
  const engine::Transform* target = point ? point->Transform.Get() : nullptr;
  if (!target) return false;
  Object().SetParent(&target->Object(), false);
  GetTransform().SetLocalPose({}, {});
  GetTransform().SetLocalScale(engine::Vec3::One());
  return true;
}

// Does not look at _isAttached, so a call on a model that was never attached still takes it from
// its parent.
void TransformAttachment::Detach(const IAttachmentContext&) {
  Object().SetParent(nullptr);
  _isAttached = false;
}

// --- ContainerAttachment: several attachments

void ContainerAttachment::Attach(const IAttachmentContext& context) {
  for (const auto& attachment : _attachments)
    if (attachment) attachment->Attach(context);
}

void ContainerAttachment::Attach(const IAttachmentContext& context, AttachPointId attachPointId) {
  // Every part gets the same id. A skinned part with another id of its own refuses and stays where
  // it is, while the rest move.
  for (const auto& attachment : _attachments)
    if (attachment) attachment->Attach(context, attachPointId);
}

void ContainerAttachment::Detach(const IAttachmentContext& context) {
  for (const auto& attachment : _attachments)
    if (attachment) attachment->Detach(context);
}

// --- SkinnedAttachment: models with bones

void SkinnedAttachment::Attach(const IAttachmentContext& context) {
  // Without this, the bone list would get a second set of entries that name the figure's bones as
  // the original parents.
  if (_isAttached) Detach(context);
  const AttachPoint* point = context.GetAttachPoint(_attachPointId);
  const engine::Transform* target = point ? point->Transform.Get() : nullptr;
  if (!target) return kSkinnedLog.Error("Can't find proper attach point");
  // Renderers look for their bones once, below the model, and the bones are about to leave it.
  for (const engine::SkinnedMeshRenderer* renderer : Object().FindAllBelow<engine::SkinnedMeshRenderer>())
    renderer->Bones();
  // The list is finished before the first bone moves, because the walk goes through the bones'
  // children and records parents and poses that a move would change.
  if (engine::Transform* root = _skeletonRoot.Get()) BuildAttachedBonesList(*root, target->Object());
  for (const AttachedBone& bone : _attachedBones) {
    bone.Bone->SetParent(bone.NewParent.Get(), false);
    bone.Bone->GetTransform().SetLocalPose({}, {});
  }
  Object().SetParent(&target->Object(), false);
  GetTransform().SetLocalPose({}, {});
  _isAttached = true;
}

// Walks down the skeleton, parents before children. An ignored bone, or one without a namesake,
// ends its branch: if A matches, its child B does not, and B has a child C, only A is recorded,
// and B and C travel along below A.
void SkinnedAttachment::BuildAttachedBonesList(engine::Transform& source, const engine::SceneObject& destination) {
  const auto isIn = [&source](const auto& bones) {
    return std::ranges::any_of(bones, [&source](const auto& bone) { return bone.Get() == &source; });
  };
  if (isIn(_ignoreBones)) return;
  engine::SceneObject& bone = source.Object();
  // The name is looked up from the attach point each time, not from the parent's match, so the
  // name alone decides where a bone goes.
  engine::SceneObject* target = destination.FindChild(bone.Name());
  if (!target) {
    // The list only silences the error. A bone in it that the figure does have is moved like the
    // others.
    if (!isIn(_keepBones))
      kSkinnedLog.Error("Can't find {BoneName} in target {RootName}", bone.Name(), destination.Name());
    return;
  }
  _attachedBones.push_back({target, bone.Parent(), &bone, {source.LocalPosition(), source.LocalRotation()}});
  for (size_t i = 0; i < bone.ChildCount(); ++i) BuildAttachedBonesList(bone.Child(i).GetTransform(), destination);
}

void SkinnedAttachment::Attach(const IAttachmentContext& context, AttachPointId attachPointId) {
  // On a mismatch nothing is detached: the model stays where it is.
  if (attachPointId == _attachPointId) return Attach(context);
  kSkinnedLog.Error("AttachPoint missmatch. {Name} don't support {AttchPointId}", Object().Name(), attachPointId.Id);
}

// Works from the recorded bones alone, so it needs no attach point.
void SkinnedAttachment::Detach(const IAttachmentContext&) {
  for (const AttachedBone& bone : _attachedBones) {
    if (!bone.Bone) continue;  // the bone was destroyed with the figure
    bone.Bone->SetParent(bone.OriginalParent.Get(), false);
    bone.Bone->GetTransform().SetLocalPose(bone.LocalPose.position, bone.LocalPose.rotation);
  }
  _attachedBones.clear();
  Object().SetParent(nullptr);
  _isAttached = false;
}

}  // namespace battle
