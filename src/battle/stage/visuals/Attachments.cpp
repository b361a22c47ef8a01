#include "battle/stage/visuals/Attachments.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("TransformAttachment");

}

void AttachPointId::Describe(engine::TypeBuilder<AttachPointId>& t) {
  t.Field("Id", &AttachPointId::Id);
}
void AttachPoint::Describe(engine::TypeBuilder<AttachPoint>& t) {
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

void TransformAttachment::Attach(const IAttachmentContext& context) {
  if (_isAttached) Detach(context);
  for (const AttachPointId id : _possibleAttachPointIds) _isAttached |= TryAttach(context, id);
  if (!_isAttached) kLog.Error("Can't find proper attach point for {Name}", Object().Name());
}

void TransformAttachment::Attach(const IAttachmentContext& context, AttachPointId attachPointId) {
  if (_isAttached) Detach(context);
  _isAttached = TryAttach(context, attachPointId);
  if (!_isAttached) kLog.Error("Can't find proper attach point for {Name}", Object().Name());
}

bool TransformAttachment::TryAttach(const IAttachmentContext& context, AttachPointId id) {
  const AttachPoint* point = context.GetAttachPoint(id);
  const engine::Transform* target = point ? point->Transform.Get() : nullptr;
  if (!target) return false;
  Object().SetParent(&target->Object(), false);
  GetTransform().SetLocalPose({}, {});
  GetTransform().SetLocalScale(engine::Vec3::One());
  return true;
}

void TransformAttachment::Detach(const IAttachmentContext&) {
  Object().SetParent(nullptr);
  _isAttached = false;
}

}  // namespace battle
