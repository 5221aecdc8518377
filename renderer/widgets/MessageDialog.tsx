import { Dialog } from './Dialog.tsx';

interface Props {
  readonly text: string;
  readonly button: string;
  readonly onClose: () => void;
}

/** Shows a dialog with nothing but a text and a button to close it. */
export const MessageDialog = ({ text, button, onClose }: Props) => (
  <Dialog label={text} onDismiss={onClose}>
    <p className="lines">{text}</p>
    <footer>
      <button type="button" className="primary" onClick={onClose}>
        {button}
      </button>
    </footer>
  </Dialog>
);
