// Buffs and debuffs: what a fighter is worth is worked out anew whenever he gets or loses one.
#include <algorithm>
#include <cmath>

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::Ref;

void SceneObject::AddBuffer(const Ref<Buffer>& buffer) {
  for (std::size_t i = 0; i < buffers_.size();) {
    const std::string id = buffers_[i]->id;
    const bool isCovered =
        std::find(buffer->cover.begin(), buffer->cover.end(), id) != buffer->cover.end();
    if (isCovered) {
      DelBuffer(id);
    } else {
      ++i;
    }
  }
  buffers_.push_back(buffer);
  if (buffer->effect.isRecord()) {
    const bool hidesShadow = buffer->effect["hideShadow"].toBool();
    if (hidesShadow && useShadow() == kPlane) {
      restoresShadow_ = true;
      SetUseShadow(kNone);
    }
    buffer->effectPointer = AddParticle(hidesShadow ? "shadow" : "pointer", buffer->effect, {},
                                        buffer->effect["angle"].toInt());
  }
  UpdateBufferValue();
}

void SceneObject::DelBuffer(const std::string& id) {
  const auto isMeant = [&](const Ref<Buffer>& buffer) { return buffer->id == id; };
  const auto found = std::find_if(buffers_.begin(), buffers_.end(), isMeant);
  if (found != buffers_.end()) EndBuffer(*found);
}

void SceneObject::EndBuffer(Ref<Buffer> buffer) {
  if (std::erase(buffers_, buffer) == 0) return;
  DelParticle(buffer->effectPointer);
  if (const std::string over = buffer->effect["overAction"].textOr(""); !over.empty()) {
    PlayAction(over);
  }
  UpdateBufferValue();
}

// The value before any buffer: "attackOrg" of "attack".
double SceneObject::OrgOf(const std::string& attri) const {
  return GetProperty(attri + "Org").numberOr(0);
}

void SceneObject::UpdateBufferValue() {
  attack = attackOrg;
  defence = defenceOrg;
  SetMaxLife(maxLifeOrg);
  maxSpeed = maxSpeedOrg * speedFactor_;
  isBeAttacked = isBeAttackedOrg;
  breakOffEnemy = breakOffEnemyOrg;
  bool isShadowHidden = false;
  for (const Ref<Buffer>& buffer : buffers_) {
    if (buffer->effect["hideShadow"].toBool()) isShadowHidden = true;
    if (buffer->mode != Buffer::kStats) continue;
    for (const auto& [attri, op, value] : buffer->action) {
      const double now = GetProperty(attri).numberOr(0);
      if (op == '+') SetProperty(attri, now + value);
      if (op == '*') SetProperty(attri, now + value * OrgOf(attri));
      if (op == '=') SetProperty(attri, value);
    }
  }
  if (wushuang_ != 0) ScaleForWushuang(true);
  if (restoresShadow_ && !isShadowHidden) {
    restoresShadow_ = false;
    SetUseShadow(kPlane);
  }
}

// A period is over: it harms, heals or changes for good.
void SceneObject::ActOnce(const Buffer& buffer) {
  for (const auto& [attri, op, value] : buffer.action) {
    const double amount = op == '+' ? value : op == '*' ? value * OrgOf(attri) : 0;
    if (attri != "life") {
      SetProperty(attri, GetProperty(attri).numberOr(0) + amount);
      continue;
    }
    if (life_ <= 0) continue;  // a kill counts once
    const double change = std::trunc(amount) == 0 ? -1 : amount;
    const Ref<SceneObject> attacker = buffer.attacker.Lock();
    Hited({.attacker = attacker.get(),
           .life = std::trunc(-change),
           .attackPos = buffer.fightPos,
           .killScore = double(buffer.killScore),
           .buffer = true});
  }
}

void SceneObject::ProcessBuffer() {
  for (std::size_t i = 0; i < buffers_.size();) {
    const Ref<Buffer> buffer = buffers_[i];
    const bool isOver = buffer->leftTimeOrg > 0 && --buffer->leftTime <= 0;
    bool stays = !isOver;
    if (isOver && buffer->mode == Buffer::kPeriodic) {
      ActOnce(*buffer);
      stays = --buffer->leftNum != 0;
      buffer->leftTime = buffer->leftTimeOrg;
    }
    if (!stays) EndBuffer(buffer);
    // Where one has gone, the next one stands in its place.
    if (i < buffers_.size() && buffers_[i] == buffer) ++i;
  }
}

}  // namespace world
