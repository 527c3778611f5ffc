import { ScrollView, TextInput, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { type Translate, useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { SaveFooter } from '../kit/SaveFooter';
import { USERNAME_MAX_LENGTH, USERNAME_MIN_LENGTH } from './usernames';
import { useUsernameForm } from './useUsernameForm';

interface UsernamePayload {
  /** A name is owed: the sheet can't be put off. */
  required?: boolean;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.USERNAME_SHEET]: UsernamePayload;
  }
}

interface UsernameSheetProps extends UsernamePayload {
  onClose: () => void;
  /** False where a header stands above it already. */
  showHeader?: boolean;
  scrollRef?: (scrollable: object | null) => void;
}

/** Where somebody changes their name and photo. */
export function UsernameSheet({
  onClose,
  showHeader = true,
  required = false,
  scrollRef,
}: UsernameSheetProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const form = useUsernameForm(onClose);
  const { field } = form;
  return (
    <View style={showHeader ? styles.sheet : styles.page} testID="username">
      {showHeader ? (
        <SheetHeader
          title={t('sheets.username.title', 'Your name')}
          subtitle={t('sheets.username.subtitle', 'What others see of you')}
          onClose={required ? undefined : onClose}
        />
      ) : null}
      <ScrollView ref={scrollRef} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('sheets.username.photo', 'Choose a photo')}
          disabled={form.isBusy}
          onPress={() => void form.pickPhoto()}
          style={styles.photo}
          testID="username.photo"
        >
          {form.avatar ? (
            <Avatar source={form.avatar} size={responsiveSize(80)} />
          ) : (
            <NativeIcon name="camera-outline" size={sizes.iconXl} color={colors.secondaryText} />
          )}
        </MotionPressable>
        <View style={styles.fieldWithStatus}>
          <View style={[styles.field, field.isTaken && styles.taken, field.isFree && styles.free]}>
            <Text variant="body" color="secondary" fontWeight="bold">
              @
            </Text>
            <TextInput
              value={field.name}
              onChangeText={field.type}
              editable={!form.isSaving}
              aria-label={t('sheets.username.field', 'Username')}
              placeholder={t('sheets.username.placeholder', 'name')}
              placeholderTextColor={colors.tertiaryText}
              autoCapitalize="none"
              autoCorrect={false}
              autoComplete="off"
              returnKeyType="done"
              style={styles.input}
              testID="username.field"
            />
            <Text variant="caption" color="tertiary">
              {`${field.name.length}/${USERNAME_MAX_LENGTH}`}
            </Text>
            {field.isFree && <NativeIcon name="checkmark-circle" color={colors.success} />}
            {field.isTaken && <NativeIcon name="close-circle" color={colors.error} />}
          </View>
          <Text
            variant="caption"
            color={field.isTaken ? 'error' : 'secondary'}
            aria-live="polite"
            testID="username.status"
          >
            {statusText(t, field)}
          </Text>
        </View>
        <View style={styles.features}>
          {features(t).map(({ icon, text }) => (
            <View key={icon} style={styles.feature}>
              <NativeIcon name={icon} color={colors.primary} />
              <Text variant="bodySmall" color="secondary" style={styles.featureText}>
                {text}
              </Text>
            </View>
          ))}
        </View>
      </ScrollView>
      <SaveFooter
        form="username"
        error={form.error}
        isSaving={form.isSaving}
        canSave={form.canSave}
        onSave={() => void form.save()}
        leave={
          required
            ? undefined
            : { label: t('sheets.username.skip', 'Not now'), onPress: onClose, testID: 'username.skip' }
        }
      />
    </View>
  );
}

function statusText(t: Translate, field: ReturnType<typeof useUsernameForm>['field']): string {
  if (field.isChecking) return t('sheets.username.checking', 'Checking…');
  if (field.isFree) return t('sheets.username.free', 'This name is free');
  if (field.isTaken) return t('sheets.username.taken', 'This name is not available');
  if (field.isUnchecked) return t('combo.review.notRead', 'This could not be checked just now.');
  return t('sheets.username.rule', '{{min}} to {{max}} letters, digits or _', {
    min: USERNAME_MIN_LENGTH,
    max: USERNAME_MAX_LENGTH,
  });
}

const features = (t: Translate) => [
  { icon: 'people-outline', text: t('sheets.username.found', 'Friends find and follow you by it.') },
  { icon: 'cash-outline', text: t('sheets.username.paid', 'They can send you money without an address.') },
];

const styles = StyleSheet.create((theme) => ({
  // What is taller than the screen can scroll.
  sheet: { flexShrink: 1 },
  page: { flex: 1 },
  content: { gap: theme.spacing.xl, padding: theme.layout.pageGutter },
  photo: {
    alignSelf: 'center',
    width: responsiveSize(86),
    height: responsiveSize(86),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: theme.colors.primary,
    borderRadius: theme.radius.full,
  },
  fieldWithStatus: { gap: theme.spacing.sm },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: theme.layout.primaryActionHeight,
    paddingHorizontal: theme.layout.cardPadding,
    borderWidth: theme.border.width,
    borderColor: theme.colors.border,
    borderRadius: theme.layout.fieldRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  taken: { borderColor: theme.colors.error },
  free: { borderColor: theme.colors.success },
  input: {
    flex: 1,
    minWidth: 0,
    paddingVertical: theme.spacing.md,
    color: theme.colors.typography,
    fontFamily: theme.fonts.bold,
    fontSize: theme.typography.xl,
    _web: { outlineStyle: 'none' },
  },
  features: { gap: theme.spacing.md },
  feature: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  featureText: { flex: 1 },
}));
