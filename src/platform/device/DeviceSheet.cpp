/*
 * Shows a copy of a prefab and waits for one answer, which comes from a button or from the clock
 * in Update. AskAsync fills in the sheet, waits, reads the entries and then destroys the copy.
 */
#include "platform/device/DeviceSheet.h"

#include "engine/core/Time.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/BackKey.h"

Task<DeviceSheet::Reply> DeviceSheet::AskAsync(std::string prefab, std::string text, float seconds) {
  auto form = Prefab::Load(prefab);
  if (!form) throw Cancelled();
  auto node = form->CopyTo(Scenes::Permanent()->Top());
  auto sheet = node->GetBelow<DeviceSheet>(true);
  if (sheet->_text) sheet->_text->SetText(text);
  if (!sheet->_entries.empty()) sheet->_entries.First()->SetText(text);
  sheet->_seconds = seconds;

  Reply reply{co_await sheet->_answer, {}};
  // The fields belong to the sheet, so they are read before it is destroyed.
  for (auto& entry : sheet->_entries) reply.Entries.push_back(entry->GetText());
  node->Destroy();
  co_return reply;
}

void DeviceSheet::Awake() {
  _begin = Time::Now(Clock::Real);
  _no->OnClick().Subscribe(this, [this] { _answer.Set(Answer::No); });
  if (_show) _show->OnClick().Subscribe(this, [this] { _entries.Last()->SetSecret(!_entries.Last()->IsSecret()); });
  if (_yes) _yes->OnClick().Subscribe(this, [this] { _answer.Set(Answer::Yes); });
  BackKey::RegisterOfDevice(_no);
}

void DeviceSheet::Update() {
  if (_seconds <= 0) return;
  // After 4 of 10 seconds this is 0.4. A late frame can take it past 1, hence the limit on the
  // picture below.
  float part = float(Time::Now(Clock::Real) - _begin) / _seconds;
  if (_time) _time->SetFillAmount(std::min(part, 1.0f));
  if (part >= 1) _answer.Set(Answer::TimeOver);
}

void DeviceSheet::OnDestroy() {
  BackKey::Unregister(_no);
  // Ends an AskAsync that still waits, when the sheet is destroyed without an answer.
  _answer.Cancel();
}
