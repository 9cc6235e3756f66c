#pragma once

class QLineEdit;
class QWidget;

namespace torvic {

class TCampo;
class TEdit;
enum class TDias;

/// Lets the user pick a day for the edit, under which the calendar opens. A time that is there stays; an empty edit
/// that shows one gets the present time.
void AbreCalendario(QLineEdit* edit);

/// The same for a field, whose row is put in edit. The calendar opens under `junto`, or else in the middle.
void AbreCalendario(TCampo& campo, QWidget* junto = nullptr);

/// For the two edits of a period: days that are typed without a time, or picked while they are empty, count whole.
void ContaDiasInteiros(TEdit* inicio, TEdit* fim, TDias dias);

/// For a deadline: a day without a time is over at its end, not at the midnight with which it begins.
void TerminaComODia(QLineEdit* prazo);

/// From now on every `TEditData` opens the calendar by itself, from its button and from F3. Once, at start-up.
void InstalaCalendario();

}  // namespace torvic
